using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>Further parts of a control that change with its state, besides its own graphic.</summary>
[ForArchives]
public sealed class ControlParts : Component, ISelect, IDeselect
{
    Color? plain, dressed;
    bool isSunk, wasPressed;
    ControlState state;

    /// <summary>Moves down while the control is pressed, and changes its colour when it is disabled.</summary>
    public Graphic? Caption { get; set; }
    public float Depth { get; set; } = 3;
    public Color DisabledColor { get; set; } = Color.White;
    /// <summary>Alpha of a disabled control, if there is a group on its object.</summary>
    public float DisabledAlpha { get; set; } = 0.55f;
    /// <summary>Shown while arrow keys or a controller have selected the control, but not after a click.</summary>
    public SceneObject? Ring { get; set; }
    /// <summary>Whether a controller's highlight is here, without having selected the control.</summary>
    public bool IsLed
    {
        get;
        set
        {
            field = value;
            if (Ring.IsAlive()) Ring.IsActive = value;
        }
    }

    public void OnSelect(PointerEvent e)
    {
        wasPressed = Object.Get<Control>() is { State: ControlState.Pressed };
        ShowRing();
    }

    public void OnDeselect(PointerEvent e) => ShowRing();

    /// <summary>A pointer that rests on a selected control does not hide the ring.</summary>
    void ShowRing()
    {
        bool isSelected = state == ControlState.Selected || state == ControlState.Highlighted && UiEvents.Selected == Object;
        if (Ring.IsAlive()) Ring.IsActive = IsLed || isSelected && !wasPressed;
    }

    internal void Show(ControlState now)
    {
        state = now;
        wasPressed = state == ControlState.Pressed || wasPressed && state != ControlState.Normal;
        ShowRing();
        if (Object.Get<CanvasGroup>() is { } group) group.Alpha = state == ControlState.Disabled ? DisabledAlpha : 1;
        if (!Caption.IsAlive()) return;
        // If the game has set another colour meanwhile, that is the new normal one.
        if (plain is not { } normal || Caption.Color != dressed) plain = normal = Caption.Color;
        Caption.Color = state == ControlState.Disabled ? DisabledColor : normal;
        dressed = Caption.Color;
        if (Caption.Object.Get<Shadow>() is { } shadow) shadow.Enabled = state != ControlState.Disabled;
        if (isSunk == (state == ControlState.Pressed)) return;
        isSunk = !isSunk;
        Caption.Rect.Place += new System.Numerics.Vector2(0, isSunk ? -Depth : Depth);
    }
}
