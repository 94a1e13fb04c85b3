using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.Items;

// The list of what the gem can go into, what can take the trait, or what the upgrades can move to.
public sealed partial class PatternPreview
{
    const int LowestQuality = 5;

    [Required] public SceneObject regWindowBG = null!, extWindowBG = null!, itemListArea = null!, itemListHeader = null!,
        showingStatsBanner = null!, previewImagePanel = null!;
    [Required] public TextLabel listTitle = null!;
    [Required] public ItemList itemList = null!;
    [Required] public PreviewSpriteImage pSprite = null!;
    /// <summary>All, worn, and not worn.</summary>
    [Required] public Toggle[] pickTabs = [];
    /// <summary>All qualities, and each from common to mythic.</summary>
    [Required] public Toggle[] pickQualities = [];

    InventoryItem? selectedItem;
    bool isExtended, transferMode;

    /// <summary>Whether a gem is chosen, and not an item that takes one.</summary>
    bool NeedsGem => transferMode || item.isTrait;

    protected override void OnStart()
    {
        base.OnStart();
        foreach (var filter in pickTabs.Concat(pickQualities))
            filter.Changed.Add(isOn =>
            {
                if (isOn) RebuildPickList();
            });
    }

    /// <summary>Grows over the list that the gem was opened from.</summary>
    void Extend() => shrinkExtendWindow(false);

    void Shrink()
    {
        (transferMode, selectedItem) = (false, null);
        shrinkExtendWindow(true);
    }

    void shrinkExtendWindow(bool compact)
    {
        isExtended = !compact;
        (regWindowBG.IsActive, extWindowBG.IsActive) = (compact, !compact);
        (itemListArea.IsActive, itemListHeader.IsActive) = (!compact, !compact);
        listTitle.Text = NeedsGem ? "For which gem?" : "For which item?";
        previewImagePanel.IsActive = false;
        if (compact)
        {
            LeadIn();
            return;
        }
        RebuildPickList();
        LeadToList();
    }

    void RebuildPickList()
    {
        var all = Fitting.OrderByDescending(static it => it.Equipped).ThenBy(static it => it.Name, NameComparer.Default).ToList();
        int tab = Array.FindIndex(pickTabs, static it => it.IsOn), quality = Array.FindIndex(pickQualities, static it => it.IsOn);
        itemList.SetTheList(all.FindAll(it =>
            (tab < 1 || it.Equipped == (tab == 1)) && (quality < 1 || it.ItemPattern?.Quality == quality - 1 + LowestQuality)));
        var same = selectedItem == null ? null : all.Find(it => GemID.Of(it) == GemID.Of(selectedItem));
        SelectInventoryItem(same ?? (NeedsGem ? null : all.Find(static it => it.Equipped)));
    }

    IEnumerable<InventoryItem> Fitting
    {
        get
        {
            var owned = Entity.myPlayerData.playerInventory;
            var all = NeedsGem ? owned.GetItemsWithPatterns() : owned.GetItems();
            return all.Where(it => it.isEnhanceable() && it.getGemTabType() == Family
                && (transferMode ? GemUpgrade.IsTransferTarget(gem, it.ItemPattern) : !item.isTrait || it.ItemPattern != null));
        }
    }

    void OnItemSelected(Item chosen)
    {
        SelectInventoryItem(chosen as InventoryItem);
        LeadIn();
    }

    void SelectInventoryItem(InventoryItem? chosen)
    {
        bool isOther = chosen != selectedItem;
        selectedItem = chosen;
        itemList.SelectedItem = chosen;
        (showingStatsBanner.IsActive, previewImagePanel.IsActive) = (chosen != null, chosen != null);
        if (isOther && chosen != null) pSprite.setup(chosen);
        Refresh();
    }

    string TargetLine => item.isTrait
        ? selectedItem?.ItemPattern is { } taker
            ? $"Apply to \"{selectedItem.Name}\"  ({taker.SlotsUsed}/{taker.MaxSlots} slots used)" : "Choose a gem"
        : transferMode
            ? selectedItem?.ItemPattern is { } heir
                ? $"Move upgrades to \"{selectedItem.Name}\"  (becomes +{GemUpgrade.TransferResult(gem, heir)})"
                : "Choose a +0 gem of the same rarity and slot"
            : $"Showing stats for \"{(selectedItem ?? (IsInItem ? item : null))?.Name ?? "None"}\"";

    protected override void OnUpdate()
    {
        if (!isExtended || GameInput.Instance is not { Ready: true, IsUIMapActive: true } input || UIManager.IsDialogOpen) return;
        if (input.UITabPrevPressedThisFrame()) StepTab(-1);
        else if (input.UITabNextPressedThisFrame()) StepTab(1);
        else if (UIGamepadNav.FocusedWindowNav == nav && (input.UIListUpPressedThisFrame() || input.UIListDownPressedThisFrame()))
            LeadToList();
    }

    void StepTab(int by)
    {
        int at = Array.FindIndex(pickTabs, static it => it.IsOn);
        pickTabs[Math.Clamp(at + by, 0, pickTabs.Length - 1)].IsOn = true;
    }

    /// <summary>Gives the controller to the list, until a row is chosen.</summary>
    void LeadToList()
    {
        if (UIGamepadNav.FocusedWindowNav != nav) return;
        nav.SetButtons([], false);
        UIGamepadNav.ClearFocus(nav);
    }
}
