using System.Numerics;
using Everglow.Engine.Ui;
using Everglow.Settings;

namespace Everglow.Entities;

/// <summary>A stick on the screen. Its first child is the ring, and the ring's first child the knob.</summary>
public sealed class JoystickScript : Component, IPointerDown, IDrag, IPointerUp
{
    public enum JoystickModeEnum { Fixed, Dynamic, Following }
    public enum VectorModeEnum { Real, Normal }

    /// <summary>Whether the ring stays, appears under the finger, or also follows it.</summary>
    public JoystickModeEnum joystickMode;
    /// <summary>Whether the vector's length follows the knob, or is always 1.</summary>
    public VectorModeEnum vectorMode;
    public Color pressedColor = new(0.5f, 0.5f, 0.5f, 0.7f);
    /// <summary>Shares of the ring's radius: where the stick begins to work, and where it ends.</summary>
    public float deadZone = 0.2f, clampZone = 1;
    /// <summary>How many directions there are, counted from an axis at that angle; 0 for all.</summary>
    public int directions;
    public float simmetryAngle = 90;
    /// <summary>Seconds without a finger until it fades, and for fading.</summary>
    public float idleFadeDelay = 6, idleFadeDuration = 0.3f;

    UiRect background = null!, handle = null!;
    Image? handleImage;
    CanvasGroup canvasGroup = null!;
    Vector2 originalPosition;
    Color originalColor;
    float idleTime;
    bool pointerHeld;

    public static JoystickScript? instance { get; private set; }
    public bool IsWorking { get; private set; }
    public Vector2 Output { get; private set; }

    /// <summary>The direction of the scene's joystick; zero without one.</summary>
    public static Vector2 Way => instance.OrNull()?.Output ?? default;

    protected override void OnCreated()
    {
        instance = this;
        background = (UiRect)Transform.Children[0];
        handle = (UiRect)background.Children[0];
        handleImage = handle.Object.Get<Image>();
        canvasGroup = Object.Get<CanvasGroup>() ?? Object.Add<CanvasGroup>();
        SettingsManager.ShowJoystickUpdated.Add(ShowOrHide);
        (originalPosition, originalColor) = (background.Place, handleImage?.Color ?? Color.White);
        ShowOrHide(SettingsManager.ShowJoystick);
    }

    protected override void OnDestroyed() => SettingsManager.ShowJoystickUpdated.Remove(ShowOrHide);

    // The button for talking stays.
    void ShowOrHide(bool show)
    {
        Object.IsActive = show;
        if (show) WakeFromIdle();
    }

    // Whoever comes back from a talk, a window or another map finds it again.
    protected override void OnEnabled() => WakeFromIdle();

    // A hidden joystick gets no pointer-up.
    protected override void OnDisabled() => Release();

    /// <summary>Stops the player, whatever the finger does.</summary>
    public static void Recenter()
    {
        Entity.mainPlayer?.StopWalking();
        instance.OrNull()?.Release();
    }

    public void WakeFromIdle() => (idleTime, canvasGroup.Alpha) = (0, 1);

    public void OnPointerDown(PointerEvent e)
    {
        pointerHeld = true;
        WakeFromIdle();
        if (joystickMode != JoystickModeEnum.Fixed && background.Parent is UiRect area && area.ScreenToLocal(e.Position, out var at))
            background.Position = new(at, background.Position.Z);
        handle.Place = default;
        if (handleImage != null) handleImage.Color = pressedColor;
    }

    public void OnPointerUp(PointerEvent e) => Release();

    void Release()
    {
        (pointerHeld, IsWorking, Output, handle.Place) = (false, false, default, default);
        if (joystickMode != JoystickModeEnum.Fixed) background.Place = originalPosition;
        if (handleImage.IsAlive()) handleImage.Color = originalColor;
    }

    public void OnDrag(PointerEvent e)
    {
        if (!pointerHeld || !IsWorking && !background.Contains(e.Position) || !background.ScreenToLocal(e.Position, out var vector)) return;
        float radius = background.Size.X / 2, dead = deadZone * radius, clamp = clampZone * radius, magnitude = vector.Length();
        IsWorking = magnitude >= dead && magnitude > 0;
        if (!IsWorking)
        {
            (Output, handle.Place) = (default, default);
            return;
        }
        if (joystickMode == JoystickModeEnum.Following && magnitude > clamp) Follow(vector * (1 - clamp / magnitude));
        if (directions > 0) vector = DirectionalVector(vector, directions, simmetryAngle * Num.Radians);
        Output = Vector2.Normalize(vector);
        if (magnitude < clamp && vectorMode == VectorModeEnum.Real) Output *= (magnitude - dead) / (clamp - dead);
        handle.Place = Output * clamp;
    }

    /// <summary>Pulls the ring along, but not out of its own area.</summary>
    void Follow(Vector2 overshoot)
    {
        var half = ((UiRect)Transform).Size / 2;
        background.Place = Vector2.Clamp(background.Place + overshoot, -half, half);
    }

    /// <summary>Turns a vector into the nearest of n directions, of which the first lies on an axis at that angle.</summary>
    public static Vector2 DirectionalVector(Vector2 vector, int n, float symmetryAngle)
    {
        float step = MathF.Tau / n, angle = MathF.Atan2(vector.Y, vector.X) - symmetryAngle;
        var (sin, cos) = MathF.SinCos(MathF.Round(angle / step, MidpointRounding.AwayFromZero) * step + symmetryAngle);
        return vector.Length() * new Vector2(cos, sin);
    }

    protected override void OnUpdate()
    {
        if (pointerHeld)
        {
            idleTime = 0;
            return;
        }
        idleTime += Clock.UnscaledDelta;
        if (idleTime < idleFadeDelay || canvasGroup.Alpha <= 0) return;
        canvasGroup.Alpha = idleFadeDuration > 0 ? MathF.Max(0, canvasGroup.Alpha - Clock.UnscaledDelta / idleFadeDuration) : 0;
    }
}
