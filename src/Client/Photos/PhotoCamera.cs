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
    const float MoveSpeed = 5, ZoomSpeed = 5, Nearest = 7, EdgeTolerance = 0.001f;

    [Required] public ScreenshotModeManager mode = null!;
    [Required] public Button up = null!, down = null!, left = null!, right = null!;
    /// <summary>From the nearest view to that of the game.</summary>
    [Required] public Slider zoom = null!;

    Camera? camera;
    CameraFollow? follow;
    Vector3 home;
    float homeSize;
    bool wasFollowing;

    float Farthest => MathF.Max(Nearest, homeSize);

    Vector2 Place
    {
        get => new(camera!.Transform.WorldPosition.X, camera.Transform.WorldPosition.Y);
        set => camera!.Transform.WorldPosition = new(follow?.Confine(value) ?? value, home.Z);
    }

    protected override void OnEnabled()
    {
        camera = Camera.Main;
        if (camera == null) return;
        (home, homeSize, follow) = (camera.Transform.WorldPosition, camera.Size, camera.Object.Get<CameraFollow>());
        if (follow != null) (wasFollowing, follow.IsEnabled) = (follow.IsEnabled, false);
        ShowZoom();
        Hear(zoom.Changed, _ => SetZoom(Nearest + (Farthest - Nearest) * zoom.Share));
    }

    protected override void OnDisabled()
    {
        if (follow.IsAlive()) follow.IsEnabled = wasFollowing;
        if (camera.IsAlive()) (camera.Size, camera.Transform.WorldPosition) = (homeSize, home);
    }

    protected override void OnUpdate()
    {
        if (camera == null) return;
        if (!InputManager.IsTextInputFocused) Move(new(Held(Key.D) - Held(Key.A), Held(Key.W) - Held(Key.S)));
        float notches = Devices.Mouse.Wheel.Y;
        if (notches != 0 && !mode.IsPickerPanelOpen && ComboBox.Opened == null) SetZoom(camera.Size - notches);
        Allow(up, Vector2.UnitY);
        Allow(down, -Vector2.UnitY);
        Allow(left, -Vector2.UnitX);
        Allow(right, Vector2.UnitX);

        static int Held(Key key) => InputManager.KeyHeld(key) ? 1 : 0;
    }

    /// <summary>An arrow works while there is more to see on its side.</summary>
    void Allow(Button arrow, Vector2 way)
    {
        bool isOpen = follow == null || Vector2.Dot(follow.Confine(Place + way) - Place, way) > EdgeTolerance;
        if (arrow.Interactable != isOpen) arrow.Interactable = isOpen;
    }

    void Move(Vector2 way)
    {
        if (camera != null && way != default) Place += Vector2.Normalize(way) * (MoveSpeed * Clock.Delta);
    }

    // A control calls these in each frame in which it is held.
    [Bindable] public void MoveUp() => Move(Vector2.UnitY);
    [Bindable] public void MoveDown() => Move(-Vector2.UnitY);
    [Bindable] public void MoveLeft() => Move(-Vector2.UnitX);
    [Bindable] public void MoveRight() => Move(Vector2.UnitX);
    [Bindable] public void ZoomIn() => SetZoom((camera?.Size ?? 0) - ZoomSpeed * Clock.Delta);
    [Bindable] public void ZoomOut() => SetZoom((camera?.Size ?? 0) + ZoomSpeed * Clock.Delta);

    /// <summary>Half the height that is seen, in world units.</summary>
    public void SetZoom(float size)
    {
        if (camera == null) return;
        camera.Size = Math.Clamp(size, Nearest, Farthest);
        Place = Place;                             // nearer to the edge than the new view allows
        ShowZoom();
    }

    void ShowZoom() => zoom.SetSilently(Farthest > Nearest ? Num.Share(Nearest, Farthest, camera!.Size) : 1);

    [Bindable]
    public void ResetCamera()
    {
        if (camera == null) return;
        Place = new(home.X, home.Y);
        SetZoom(homeSize);
    }
}
