using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Ui;
using Everglow.Input;
using Everglow.World;

namespace Everglow.Photos;

/// <summary>Lets the player move the game's camera within the cell and bring it nearer, and puts it back at the end.</summary>
public sealed class PhotoCamera : Component
{
    public enum MoveDirections { Up, Down, Left, Right, UpLeft, UpRight, DownLeft, DownRight }

    const float EdgeTolerance = 0.001f;
    static readonly Vector2[] ways = [new(0, 1), new(0, -1), new(-1, 0), new(1, 0), new(-1, 1), new(1, 1), new(-1, -1), new(1, -1)];

    [Required] public ScreenshotModeManager mode = null!;
    [Required] public Button MoveUpButton = null!, MoveDownButton = null!, MoveLeftButton = null!, MoveRightButton = null!;
    /// <summary>From the nearest view to that of the game.</summary>
    [Required] public Slider ZoomSlider = null!;
    /// <summary>Half the height of the nearest view.</summary>
    public float MinCamSize = 7;
    /// <summary>World units per second, and those for each notch of the wheel.</summary>
    public float CameraMoveSpeed = 5, ZoomSpeed = 5, WheelZoomStep = 1;

    Camera? GameCamera;
    CameraFollow? cameraFollow;
    bool cameraFollowWasEnabled;
    /// <summary>Before photo mode.</summary>
    (Vector3 Position, float Size) gameCameraState;

    float MaxZoom => MathF.Max(MinCamSize, gameCameraState.Size);

    protected override void OnEnabled()
    {
        GameCamera = Camera.Main;
        if (GameCamera == null) return;
        gameCameraState = (GameCamera.Transform.WorldPosition, GameCamera.Size);
        cameraFollow = GameCamera.Object.Get<CameraFollow>();
        if (cameraFollow != null) (cameraFollowWasEnabled, cameraFollow.IsEnabled) = (cameraFollow.IsEnabled, false);
        RefreshZoomSlider();
        Hear(ZoomSlider.Changed, _ => SetZoom(MinCamSize + (MaxZoom - MinCamSize) * ZoomSlider.Share));
    }

    protected override void OnDisabled()
    {
        if (cameraFollow.IsAlive()) cameraFollow.IsEnabled = cameraFollowWasEnabled;
        if (GameCamera.IsAlive()) (GameCamera.Transform.WorldPosition, GameCamera.Size) = gameCameraState;
    }

    protected override void OnUpdate()
    {
        if (GameCamera == null) return;
        if (!InputManager.IsTextInputFocused) MoveCameraBy(new(Held(Key.D) - Held(Key.A), Held(Key.W) - Held(Key.S)));
        float notches = Devices.Mouse.Wheel.Y;
        if (notches != 0 && !mode.IsPickerPanelOpen && ComboBox.Opened == null) SetZoom(GameCamera.Size - notches * WheelZoomStep);
        RefreshMoveArrows();

        static int Held(Key key) => InputManager.KeyHeld(key) ? 1 : 0;
    }

    /// <summary>An arrow works while there is more to see on its side.</summary>
    void RefreshMoveArrows()
    {
        Refresh(MoveUpButton, MoveDirections.Up);
        Refresh(MoveDownButton, MoveDirections.Down);
        Refresh(MoveLeftButton, MoveDirections.Left);
        Refresh(MoveRightButton, MoveDirections.Right);

        void Refresh(Button arrow, MoveDirections direction)
        {
            var (place, way) = (Place, ways[(int)direction]);
            arrow.Interactable = cameraFollow == null || Vector2.Dot(cameraFollow.Confine(place + way) - place, way) > EdgeTolerance;
        }
    }

    Vector2 Place => new(GameCamera!.Transform.WorldPosition.X, GameCamera.Transform.WorldPosition.Y);

    /// <summary>Moves it a little; a control calls this in each frame in which it is held.</summary>
    [Bindable] public void MoveCamera(MoveDirections direction) => MoveCameraBy(ways[(int)direction]);

    void MoveCameraBy(Vector2 way)
    {
        if (GameCamera != null && way != default) ClampCamera(Place + Vector2.Normalize(way) * (CameraMoveSpeed * Clock.Delta));
    }

    /// <summary>Brings the camera to a place, or as near to it as the cell allows.</summary>
    void ClampCamera(Vector2 place) =>
        GameCamera!.Transform.WorldPosition = new(cameraFollow?.Confine(place) ?? place, gameCameraState.Position.Z);

    [Bindable] public void ZoomIn() => Zoom(-1);
    [Bindable] public void ZoomOut() => Zoom(1);
    void Zoom(int sign) => SetZoom((GameCamera?.Size ?? 0) + sign * ZoomSpeed * Clock.Delta);

    /// <summary>Shows all that the game shows.</summary>
    [Bindable] public void Expand() => SetZoom(MaxZoom);
    /// <summary>Shows as little as possible, and that large.</summary>
    [Bindable] public void Focus() => SetZoom(MinCamSize);

    /// <summary>Half the height that is seen, in world units.</summary>
    public void SetZoom(float size)
    {
        if (GameCamera == null) return;
        GameCamera.Size = Math.Clamp(size, MinCamSize, MaxZoom);
        ClampCamera(Place);                        // nearer to the edge than the new view allows
        RefreshZoomSlider();
    }

    void RefreshZoomSlider() =>
        ZoomSlider.SetSilently(MaxZoom > MinCamSize ? Num.Share(MinCamSize, MaxZoom, GameCamera!.Size) : 1);

    /// <summary>Brings it back to where the game had it.</summary>
    [Bindable]
    public void ResetCamera()
    {
        if (GameCamera != null) ClampCamera(new(gameCameraState.Position.X, gameCameraState.Position.Y));
    }
}
