using Everglow.Engine.Text;

namespace Everglow.Social;

/// <summary>Shows one of several pages, and marks its tab.</summary>
public sealed class UIYourHero : Component
{
    public SceneObject[] Tabs = [];
    /// <summary>The tab of each page.</summary>
    public StateMachine[] tabMarks = [];
    /// <summary>Shows the page's name.</summary>
    public TextLabel? windowHeader;

    int currentTab;

    [Bindable]
    public void ShowTab(int index)
    {
        currentTab = index;
        for (int i = 0; i < Tabs.Length; i++) Tabs[i].IsActive = i == index;
        for (int i = 0; i < tabMarks.Length; i++) tabMarks[i].Change(i == index ? "Selected" : "Deselected");
        if (windowHeader != null && index < Tabs.Length) windowHeader.Text = Tabs[index].Name;
    }

    /// <summary>Refreshes the page.</summary>
    public void RefreshTab() => ShowTab(currentTab);
}
