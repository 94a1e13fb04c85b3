/*
 * Holds an on/off state, shows it by activating the mark's object, and keeps it in step with an
 * optional group. Clicks and submits go through Switch to Set, which asks the group before
 * switching off and tells it after switching on.
 */
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>A control that is on or off.</summary>
[ForArchives]
public class Toggle : Control, IPointerClick, ISubmit
{
    bool value;
    ToggleGroup? group;

    public Signal<bool> Changed { get; } = new();
    /// <summary>Shown while it is on.</summary>
    public Graphic? Mark { get; set; }

    public new bool IsOn
    {
        get => value;
        set => Set(value, true);
    }

    /// <summary>A group in which only one toggle is on.</summary>
    public ToggleGroup? Group
    {
        get => group;
        set
        {
            group?.Members.Remove(this);
            group = value;
            group?.Members.Add(this);
        }
    }

    public void SetSilently(bool on) => Set(on, false);

    void Set(bool on, bool tells)
    {
        if (value != on)
        {
            // The last one that is on in such a group refuses to go off. Silent changes, and those
            // made while it isn't running, get past this.
            if (!on && tells && group is { AllowNone: false } && IsRunning && group.IsOnly(this)) return;
            value = on;
            // The value must be stored first: each other toggle asks IsOnly before it goes off,
            // and would refuse if this one did not yet count as on.
            if (on) group?.TurnOthersOff(this, tells);
            ShowMark();
            if (tells) Changed.Raise(on);
        }
        else ShowMark();
    }

    void ShowMark()
    {
        if (Mark.IsAlive()) Mark.Object.IsActive = value;
    }

    protected internal override void OnFieldsRead() => ShowMark();
    protected override void OnEnabled() => ShowMark();
    protected override void OnDestroyed() => group?.Members.Remove(this);

    [Bindable]
    public void Switch()
    {
        if (IsUsable) IsOn = !value;
    }

    public virtual void OnPointerClick(PointerEvent e)
    {
        if (e.Button == PointerButton.Left) Switch();
    }

    public virtual void OnSubmit(PointerEvent e) => Switch();
}
