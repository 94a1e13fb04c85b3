using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>The tabs of one or several lists. One of them is selected.</summary>
public sealed class ListTabs : Component
{
    readonly List<ListTab> tabs = [];
    UIGamepadNav? nav;

    public TabType Selected { get; private set; }
    /// <summary>The button of the selected one.</summary>
    public Button? Button => tabs.Find(tab => tab.Type == Selected)?.Button;
    /// <summary>Raised when the player selects another tab.</summary>
    public Signal<TabType> OnTabClicked { get; } = new();

    protected override void OnCreated()
    {
        nav = Object.Get<UIGamepadNav>();
        Object.GetAllBelow(tabs, true);
        foreach (var tab in tabs) tab.Button.Clicked.Add(() => TabClicked(tab.Type));
    }

    protected override void OnEnabled() => Select(Selected);

    /// <summary>Shows these tabs and no others. If the selected one is not among them, the tab of all items takes its place.</summary>
    public void WhichTabsToShow(IReadOnlyCollection<TabType> types)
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

    /// <summary>Selects the next or the previous one, as far as there is one.</summary>
    public void Step(int by)
    {
        for (int i = tabs.FindIndex(tab => tab.Type == Selected) + by; i >= 0 && i < tabs.Count; i += by)
        {
            if (!tabs[i].Object.IsActive) continue;
            TabClicked(tabs[i].Type);
            return;
        }
    }

    /// <summary>Selects a tab as a click on it does.</summary>
    public void TabClicked(TabType type)
    {
        Entity.mainPlayer?.StopWalking();
        if (type == Selected) return;
        Select(type);
        OnTabClicked.Raise(type);
    }
}
