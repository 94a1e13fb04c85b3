using System.Numerics;

namespace Everglow.Engine.Input;

/// <summary>Which maker's symbols are on the buttons.</summary>
public enum GamepadFamily { Other, Xbox, PlayStation, Switch }

/// <summary>
/// A controller. Buttons: buttonSouth, buttonEast, buttonWest, buttonNorth, leftShoulder, rightShoulder, leftTrigger, rightTrigger,
/// leftStickPress, rightStickPress, start, select, dpad/up, leftStick/up and so on.
/// </summary>
public sealed class Gamepad(string name, GamepadFamily family) : Device("Gamepad")
{
    public string Model { get; } = name;
    public GamepadFamily Family { get; } = family;
    public Vector2 LeftStick { get; private set; }
    public Vector2 RightStick { get; private set; }

    /// <returns>Whether the stick has moved noticeably.</returns>
    internal bool Push(bool left, Vector2 to)
    {
        if (left) LeftStick = to;
        else RightStick = to;
        return this[left ? "leftStick" : "rightStick"].Set(to.Length())
            | this[left ? "leftStick/up" : "rightStick/up"].Set(MathF.Max(0, to.Y))
            | this[left ? "leftStick/down" : "rightStick/down"].Set(MathF.Max(0, -to.Y))
            | this[left ? "leftStick/left" : "rightStick/left"].Set(MathF.Max(0, -to.X))
            | this[left ? "leftStick/right" : "rightStick/right"].Set(MathF.Max(0, to.X));
    }

    internal override void Release()
    {
        base.Release();
        (LeftStick, RightStick) = (Vector2.Zero, Vector2.Zero);
    }
}
