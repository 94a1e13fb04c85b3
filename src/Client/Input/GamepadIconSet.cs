using Everglow.Engine.Graphics;

namespace Everglow.Input;

/// <summary>The icons for the buttons of one kind of controller; a missing one is not shown.</summary>
[ForArchives]
public sealed class GamepadIconSet
{
    public Sprite? buttonSouth, buttonNorth, buttonEast, buttonWest, leftShoulder, rightShoulder, leftTrigger, rightTrigger,
        dpadUp, dpadDown, dpadLeft, dpadRight, leftStick, rightStick, leftStickPress, rightStickPress, start, select;

    /// <summary>The icon of a control, by its name in bindings.</summary>
    public Sprite? GetSprite(string controlName) => controlName switch
    {
        "buttonSouth" => buttonSouth,
        "buttonNorth" => buttonNorth,
        "buttonEast" => buttonEast,
        "buttonWest" => buttonWest,
        "leftShoulder" => leftShoulder,
        "rightShoulder" => rightShoulder,
        "leftTrigger" => leftTrigger,
        "rightTrigger" => rightTrigger,
        "dpad/up" => dpadUp,
        "dpad/down" => dpadDown,
        "dpad/left" => dpadLeft,
        "dpad/right" => dpadRight,
        "leftStick" => leftStick,
        "rightStick" => rightStick,
        "leftStickPress" => leftStickPress,
        "rightStickPress" => rightStickPress,
        "start" => start,
        "select" => select,
        _ => null,
    };
}
