using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>The tabs of one or several lists. One of them is selected.</summary>
public sealed class ListTabs : Component
{
    readonly List<ListTab> tabs = [];
    UIGamepadNav? nav;

    public TabType Selected { get; private set; }
    /// <summary>Raised when the player selects another tab.</summary>
    public Signal<TabType> Changed { get; } = new();

    protected override void OnCreated()
    {
        nav = Object.Get<UIGamepadNav>();
        Object.GetAllBelow(tabs, true);
        foreach (var tab in tabs) tab.Button.Clicked.Add(() => Choose(tab.Type));
    }

    protected override void OnEnabled() => Select(Selected);

    /// <summary>Shows these tabs and no others. If the selected one is not among them, the tab of all items takes its place.</summary>
    public void Offer(IReadOnlyCollection<TabType> types)
    {
        foreach (var tab in tabs) tab.Object.IsActive = types.Contains(tab.Type);
        Select(types.Contains(Selected) ? Selected : TabType.All);
    }

    public void Select(TabType type)
    {
        Selected = type;
        foreach (var tab in tabs)
        {
            tab.ShowSelected(tab.Type == type);
            if (tab.Type == type) nav?.SelectButtonOf(tab.Object);       // a controller goes on from here
        }
    }

    void Choose(TabType type)
    {
        Entity.mainPlayer?.StopWalking();
        if (type == Selected) return;
        Select(type);
        Changed.Raise(type);
    }
}
