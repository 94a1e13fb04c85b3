/*
 * Lists the loot that waits and lets the player take or discard all of it. LootUpdated rebuilds
 * the list, the count and the state of both buttons from Loot.Bag, so these are not changed
 * elsewhere. A controller moves between the rows and the footer, and whichever it leaves gives up
 * its selection.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>The loot bag: what the player has won, to keep or to discard.</summary>
[Window("UI/InventoryLoot")]
public sealed class UILoot : ItemWindow
{
    const int Slots = 40, MostNamed = 4;

    [Required] public ItemList list = null!;
    [Required] public TextLabel textItemCap = null!;
    [Required] public Button canLoot = null!, discardAllBtn = null!;
    /// <summary>Leads a controller over the two buttons.</summary>
    [Required] public UIGamepadNav footer = null!;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Hear(Loot.Bag.LootUpdated, ShowListNoScrollReset);
        Hear(list.OnItemClicked, item => list.OpenPage(item, loot: true));
        Hear(canLoot.Clicked, () => Loot.Bag.LootAll(CloseWhenEmpty));
        Hear(discardAllBtn.Clicked, AskToDiscardAll);
        showList();
    }

    protected override void showList()
    {
        list.SetTheList(ItemSort.SortList(Loot.Bag.getLootList()).ToList());
        textItemCap.Text = $"<color=#B8B8B8>{Loot.Bag.getLootCount()} / {Slots}</color> Items";
        canLoot.Interactable = discardAllBtn.Interactable = Loot.Bag.hasLoot();
    }

    /// <summary>Names what would be lost. If more has come meanwhile, it asks again.</summary>
    void AskToDiscardAll()
    {
        var asked = Loot.Bag.getLootList();
        string names = string.Join(", ", asked.Take(MostNamed).Select(static item => item.Name));
        // With six items, four are named and "and 2 more" follows.
        if (asked.Count > MostNamed) names += $" and {asked.Count - MostNamed} more";
        UIConfirmation.Ask("Discard All", $"Are you sure you want to discard {names}? This can not be undone.", "Yes", () =>
        {
            // Only items that were not in the list when the question was put make it ask again; if
            // some have merely gone, the rest is discarded.
            if (Loot.Bag.getLootList().Except(asked).Any()) AskToDiscardAll();
            else Loot.Bag.DiscardAll(CloseWhenEmpty);
        }, "No");
    }

    void CloseWhenEmpty()
    {
        // The window may have been closed before this callback runs, and loot that is left keeps
        // it open.
        if (this.IsAlive() && !Loot.Bag.hasLoot()) GameWindows.Close(Object);
    }

    protected override void OnUpdate()
    {
        if (GameInput.Instance is not { Ready: true, IsUIMapActive: true } input || UIManager.IsDialogOpen) return;
        // Focus held by another navigation blocks these keys, while no focus at all lets them
        // through, so that the footer can be entered from the list.
        if (UIGamepadNav.FocusedWindowNav is { } owner && owner != footer) return;
        if (input.UITabPrevPressedThisFrame()) SelectFooterButton(discardAllBtn);
        else if (input.UITabNextPressedThisFrame()) SelectFooterButton(canLoot);
        else if (UIGamepadNav.FocusedWindowNav == footer && (input.UIListUpPressedThisFrame() || input.UIListDownPressedThisFrame()))
            ClearFooterSelection();
    }

    void SelectFooterButton(Button button)
    {
        if (!button.Interactable) return;
        // The buttons are handed over only on entry; once the footer has the focus, just the
        // selection moves.
        if (UIGamepadNav.FocusedWindowNav != footer) footer.SetButtons([discardAllBtn, canLoot], true);
        footer.SelectButtonOf(button.Object);
        list.rows.Selected = -1;
    }

    /// <summary>Leads from the buttons to the first row.</summary>
    void ClearFooterSelection()
    {
        if (UIGamepadNav.FocusedWindowNav != footer) return;
        footer.SetButtons([], false);
        UIGamepadNav.ClearFocus(footer);
        // The rows lost their selection on entering the footer, so one step from -1 is needed to
        // mark one again.
        list.rows.Walk(1);
    }

    public override void closeClick()
    {
        GameWindows.CloseChosen();
        base.closeClick();
    }
}
