using System.Numerics;
using System.Text;

namespace Everglow.Engine.Input;

/// <summary>Finds controls by path, such as "&lt;Keyboard&gt;/e" or "&lt;Gamepad&gt;/dpad/up".</summary>
public static class Controls
{
    static readonly Gamepad NoPad = new("", GamepadFamily.Other);
    static readonly TouchScreen NoTouch = new();

    /// <summary>The control at a path, whether any map uses it or not. Controls of a missing device are never pressed.</summary>
    public static ButtonControl Read(string path)
    {
        var (device, control) = Split(path);
        return Find(device)[control];
    }

    /// <summary>The name that players read: "Left Arrow", "Button South".</summary>
    public static string Name(string path)
    {
        string control = Split(path).Control;
        var name = new StringBuilder();
        for (int i = 0; i < control.Length; i++)
        {
            char letter = control[i];
            bool begins = i == 0 || control[i - 1] == '/';
            if (letter == '/') name.Append(' ');
            else if (begins) name.Append(char.ToUpperInvariant(letter));
            else
            {
                bool isNewWord = char.IsUpper(letter) && !char.IsUpper(control[i - 1])
                    || char.IsDigit(letter) && char.IsLower(control[i - 1]) && i > 1;
                if (isNewWord) name.Append(' ');
                name.Append(letter);
            }
        }
        return name.ToString();
    }

    internal static (string Device, string Control) Split(string path)
    {
        int end = path.IndexOf(">/", StringComparison.Ordinal);
        return end > 0 && path[0] == '<' ? (path[1..end], path[(end + 2)..]) : ("Keyboard", path);
    }

    internal static Device Find(string device) =>
        device.Equals("Keyboard", StringComparison.OrdinalIgnoreCase) ? Devices.Keyboard
        : device.Equals("Mouse", StringComparison.OrdinalIgnoreCase) ? Devices.Mouse
        : device.Equals("Gamepad", StringComparison.OrdinalIgnoreCase) ? Devices.Gamepad ?? NoPad
        : device.Equals("Touchscreen", StringComparison.OrdinalIgnoreCase) ? Devices.Touch ?? NoTouch
        : throw new FormatException($"there is no device '{device}'");

    /// <summary>A stick's direction, or how far a button is pressed, as X.</summary>
    internal static Vector2 ReadValue(Device device, string control) => device switch
    {
        Gamepad pad when control.Equals("leftStick", StringComparison.OrdinalIgnoreCase) => pad.LeftStick,
        Gamepad pad when control.Equals("rightStick", StringComparison.OrdinalIgnoreCase) => pad.RightStick,
        Gamepad pad when control.Equals("dpad", StringComparison.OrdinalIgnoreCase) => Direction(pad["dpad/up"], pad["dpad/down"],
            pad["dpad/left"], pad["dpad/right"]),
        _ => new(device[control].Value, 0),
    };

    /// <summary>Four buttons as one direction of length 0 to 1.</summary>
    internal static Vector2 Direction(ButtonControl up, ButtonControl down, ButtonControl left, ButtonControl right)
    {
        var way = new Vector2((right.IsFree ? 1 : 0) - (left.IsFree ? 1 : 0), (up.IsFree ? 1 : 0) - (down.IsFree ? 1 : 0));
        return way.LengthSquared() > 1 ? Vector2.Normalize(way) : way;
    }
}
