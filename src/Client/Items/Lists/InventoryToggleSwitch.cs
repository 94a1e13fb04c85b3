using Everglow.Engine.Ui;

namespace Everglow.Items;

/// <summary>A switch with a child for each look, "Selected" and "Deselected". It can lead others, such as its opposite.</summary>
public sealed class InventoryToggleSwitch : StateMachine, IPointerClick
{
    public bool Selected;
    public InventoryToggleSwitch[] otherToggles = [];

    public void Toggle()
    {
        Selected = !Selected;
        Change(Selected ? "Selected" : "Deselected");
    }

    /// <summary>Switches this one and those that it leads.</summary>
    [Bindable]
    public void ClickToggle()
    {
        Toggle();
        foreach (var other in otherToggles) other.Toggle();
    }

    public void OnPointerClick(PointerEvent e) => ClickToggle();
}
