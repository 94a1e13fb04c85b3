using System.Numerics;

namespace Everglow.Engine.Input;

public enum GamepadFamily { Xbox, PlayStation, Switch }

/// <summary>A controller. Buttons: buttonSouth, buttonEast, buttonWest, buttonNorth, leftShoulder, rightShoulder, leftTrigger, rightTrigger, leftStickPress, rightStickPress, start, select, dpad/up and so on.</summary>
public sealed class Gamepad(string name, GamepadFamily family) : Device("Gamepad")
{
    public string Model { get; } = name;
    public GamepadFamily Family { get; } = family;
    public Vector2 LeftStick { get; internal set; }
    public Vector2 RightStick { get; internal set; }

    internal override void Release()
    {
        base.Release();
        (LeftStick, RightStick) = (Vector2.Zero, Vector2.Zero);
    }
}
