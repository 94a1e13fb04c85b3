using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>What changes with the control on the same object, beside its own graphic.</summary>
public sealed class ControlParts : Component
{
    Color? plain;
    bool isSunk, wasPressed;

    /// <summary>Sinks with the pressed face and takes a colour of its own when the control is disabled.</summary>
    public Graphic? Caption { get; set; }
    public float Depth { get; set; } = 3;
    public Color DisabledColor { get; set; } = Color.White;
    /// <summary>How strongly a disabled control is seen, if there is a group on its object.</summary>
    public float DisabledAlpha { get; set; } = 0.55f;
    /// <summary>Shown while keys or a controller have selected it; a click alone does not call for it.</summary>
    public SceneObject? Ring { get; set; }

    internal void Show(ControlState state)
    {
        wasPressed = state == ControlState.Pressed || wasPressed && state != ControlState.Normal;
        if (Ring.IsAlive()) Ring.IsActive = state == ControlState.Selected && !wasPressed;
        if (Object.Get<CanvasGroup>() is { } group) group.Alpha = state == ControlState.Disabled ? DisabledAlpha : 1;
        if (!Caption.IsAlive()) return;
        plain ??= Caption.Color;
        Caption.Color = state == ControlState.Disabled ? DisabledColor : plain.Value;
        if (Caption.Object.Get<Shadow>() is { } shadow) shadow.Enabled = state != ControlState.Disabled;
        if (isSunk == (state == ControlState.Pressed)) return;
        isSunk = !isSunk;
        Caption.Rect.Place += new System.Numerics.Vector2(0, isSunk ? -Depth : Depth);
    }
}
