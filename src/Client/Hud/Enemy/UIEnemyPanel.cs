using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Items;
using Everglow.Story;
using Everglow.Ui;

namespace Everglow.Hud;

/// <summary>A hostile monster in detail, and what it can drop.</summary>
[Window("UI/EnemyPanelCanvas")]
public sealed class UIEnemyPanel : UIWindow
{
    const string unknownType = "???";

    [Required] public TextLabel enemyName = null!, levelValue = null!, typeValue = null!, elementValue = null!, hpStatValue = null!,
        dpsStatValue = null!;
    /// <summary>What is hidden when there is nothing to tell.</summary>
    [Required] public SceneObject elementPanel = null!, statsPanel = null!, hpStat = null!, dpsStat = null!, dropsTitle = null!;
    [Required] public RowList drops = null!;
    /// <summary>Where the page of a selected item is shown.</summary>
    [Required] public UiRect dropPreviewPanel = null!;
    [Required] public UIDisplayMonster cloneContainer = null!;

    List<MonDropItem> slots = [];
    ItemPreviewNew? openPreview;
    Monster? monster;

    public static bool CanInspect(Entity? e) => e is Monster { isHostile: true };

    /// <summary>Opens the panel in place of all other windows. Nothing happens while a dialog is open.</summary>
    public static void Open(Monster m)
    {
        if (!CanInspect(m) || Apop.IsActive) return;
        GameWindows.CloseAll(true);
        GameWindows.Open<UIEnemyPanel>()?.Show(m);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Hear(ResponseGetMonDrops.OnDropsReceived, OnDropsReceived);
        Hear(drops.Pressed, row => OpenPreview(slots[row]));
        Hear(WinRemoved, OnPreviewClosed);
    }

    void Show(Monster m)
    {
        monster = m;
        m.OnDestroyed.Add(OnMonsterDestroyed);
        (enemyName.Text, levelValue.Text) = (m.Name, Text(m.Level));
        typeValue.Text = m.race != Entity.Race.None && Enum.IsDefined(m.race) ? m.race.ToString() : unknownType;
        SetStat(elementPanel, elementValue, m.element == Entity.Element.None ? null : m.element.ToString());
        SetStat(hpStat, hpStatValue, m.MaxHP < 1 ? null : Text(m.MaxHP));
        SetStat(dpsStat, dpsStatValue, m.DPS < 1 ? null : Text(m.DPS));
        statsPanel.IsActive = hpStat.IsActive || dpsStat.IsActive;
        dropsTitle.IsActive = false;
        cloneContainer.Show(m.ID);
        if (m.ID > 0) PendingRequests.Send(new RequestGetMonDrops(m.ID));
    }

    static string Text(int number) => number.ToString("N0");

    static void SetStat(SceneObject row, TextLabel label, string? value)
    {
        row.IsActive = value != null;
        label.Text = value ?? "";
    }

    void OnDropsReceived((int Monster, List<MonDropItem>? Drops) answer)
    {
        if (answer.Monster != monster?.ID) return;
        slots = [.. (answer.Drops ?? []).Where(static drop => drop.IsShown)];
        dropsTitle.IsActive = slots.Count > 0;
        drops.Show(slots, static (row, drop) => row.Get<UIEnemyDropSlot>()!.Set(drop));
    }

    /// <summary>Shows the item over the monster, beside the list.</summary>
    void OpenPreview(MonDropItem drop)
    {
        openPreview = ItemPreviewNew.Open(drop.ItemData!);
        if (openPreview is not { Transform: UiRect { Parent: UiRect area } page }) return;
        page.Place = area.ToLocal(dropPreviewPanel.ToWorld(dropPreviewPanel.Area.Center)) - area.Area.Center;
    }

    void OnPreviewClosed(VynWindow window)
    {
        if (openPreview == null || window as ItemPreviewNew != openPreview) return;
        openPreview = null;
        drops.Selected = -1;
    }

    void OnMonsterDestroyed(Entity _) => GameWindows.Close(Object);

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        monster?.OnDestroyed.Remove(OnMonsterDestroyed);
    }
}
