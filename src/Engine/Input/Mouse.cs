using System.Numerics;

namespace Everglow.Engine.Input;

/// <summary>The mouse. Buttons: leftButton, rightButton, middleButton.</summary>
public sealed class Mouse() : Device("Mouse")
{
    /// <summary>In pixels from the window's lower left corner.</summary>
    public Vector2 Position { get; internal set; }
    public Vector2 Delta { get; internal set; }
    /// <summary>1 a notch, up is positive.</summary>
    public Vector2 Wheel { get; internal set; }

    public ButtonControl Left => this["leftButton"];
    public ButtonControl Right => this["rightButton"];
    public ButtonControl Middle => this["middleButton"];

    internal override void BeginFrame()
    {
        base.BeginFrame();
        (Delta, Wheel) = (Vector2.Zero, Vector2.Zero);
    }
}
