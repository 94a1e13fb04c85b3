using System.Numerics;
using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Engine.Ui;

namespace Everglow.Input;

/// <summary>The position of the mouse or the finger, and their presses.</summary>
public static partial class InputManager
{
    const float NotchStep = 0.1f, PixelStep = 0.1f, DoubleClick = 0.3f, SamePlace = 10;

    static readonly List<UiHit> pointerUIResults = [];
    static (Vector2 Place, float Time) lastOnUI = (default, float.NegativeInfinity);

    /// <summary>Where the controller's pointer is; null while the player does not use it.</summary>
    public static Func<Vector2?> PointerOfGamepad { get; set; } = static () => null;

    /// <summary>The finger's position until one has left the screen, else that of the controller's pointer or the mouse.</summary>
    /// <remarks>In pixels from the lower left corner.</remarks>
    public static Vector2 PointerPosition =>
        TryGetActiveTouchPosition(out var touched) ? touched : PointerOfGamepad() ?? Devices.Mouse.Position;
    public static Vector2 MousePosition => PointerPosition;

    /// <summary>The finger that has just come down or up, else the first that is down.</summary>
    public static bool TryGetActiveTouchPosition(out Vector2 position)
    {
        position = default;
        bool isTouched = false;
        if (Devices.Touch is not { } touch) return false;
        for (int i = 0; i < touch.Fingers.Count; i++)
        {
            var finger = touch.Fingers[i];
            if (finger.WentDown || finger.CameUp)
            {
                position = finger.Position;
                return true;
            }
            if (isTouched) continue;
            (isTouched, position) = (true, finger.Position);
        }
        return isTouched;
    }

    /// <summary>Where a finger or the left button went down in this frame.</summary>
    public static bool TryGetPressedPointer(out Vector2 position)
    {
        if (Devices.Touch is { } touch)
            for (int i = 0; i < touch.Fingers.Count; i++)
                if (touch.Fingers[i] is { WentDown: true } finger)
                {
                    position = finger.Position;
                    return true;
                }
        bool isPressed = Devices.Mouse.Left.WentDown;
        position = isPressed ? Devices.Mouse.Position : default;
        return isPressed;
    }

    public static bool MouseLeftPressedThisFrame => Devices.Mouse.Left.WentDown || Devices.Touch?.Primary is { WentDown: true };
    public static bool MouseLeftHeld => Devices.Mouse.Left.IsDown || Devices.Touch?.Primary is { IsDown: true };
    public static bool MouseRightPressedThisFrame => Devices.Mouse.Right.WentDown;
    /// <summary>0.1 for each notch of the wheel, up is positive.</summary>
    public static float MouseScrollY => Devices.Mouse.Wheel.Y * NotchStep;
    /// <summary>A tenth of the pixels that the mouse moved.</summary>
    public static Vector2 MouseDelta => Devices.Mouse.Delta * PixelStep;

    public static bool IsMouseInWindow()
    {
        var at = MousePosition;
        return at.X >= 0 && at.Y >= 0 && at.X <= Screen.Width && at.Y <= Screen.Height;
    }

    /// <summary>Whether a press at a point of the screen is on the UI.</summary>
    /// <remarks>The second half of a double click still is when the first has closed the window.</remarks>
    public static bool IsPointerOverUI(float x, float y)
    {
        var (at, now) = (new Vector2(x, y), Host.Current.Clock.Unscaled);
        UiEvents.HitTest(at, pointerUIResults);
        if (pointerUIResults.Count == 0)
            return now - lastOnUI.Time is >= 0 and < DoubleClick && Vector2.Distance(at, lastOnUI.Place) < SamePlace;
        lastOnUI = (at, now);
        return true;
    }

    /// <summary>Whether all presses of this frame were on the UI. The world asks this before it handles a click.</summary>
    public static bool WorldClickBlockedByUI()
    {
        bool isTouched = false;
        if (Devices.Touch is { } touch)
            for (int i = 0; i < touch.Fingers.Count; i++)
            {
                var finger = touch.Fingers[i];
                if (!finger.WentDown) continue;
                isTouched = true;
                if (!IsPointerOverUI(finger.Position.X, finger.Position.Y)) return false;
            }
        var mouse = Devices.Mouse;
        return isTouched || mouse.Left.WentDown && IsPointerOverUI(mouse.Position.X, mouse.Position.Y);
    }
}
