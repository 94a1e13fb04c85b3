using Everglow.Audio;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

// What can be done with the gem. Questions name what they are about, since another gem may be shown by the time of the answer.
public sealed partial class PatternPreview
{
    const int Glance = 1;

    /// <summary>Lets the player choose an item, and then sets the gem into it.</summary>
    [Bindable]
    public void Button_ApplyToAnItem()
    {
        if (isExtended) ApplyPattern();
        else Extend();
    }

    void ApplyPattern()
    {
        if (selectedItem == null) return;
        if (transferMode) TransferToSelection(selectedItem);
        else if (item is ShopItem { isTrait: true } trait) ApplyTraitToSelection(trait, selectedItem);
        else if (item is ShopItem offer) BuyGemOntoSelection(offer, selectedItem);
        else ApplyOwnGem(selectedItem);
    }

    void ApplyOwnGem(InventoryItem to)
    {
        if (IsAbovePlayer("enchantment") || item is InventoryItem { LootID: >= 0 } && LacksRoomForGemOf(to)) return;
        PendingRequests.Send(new RequestEquipPattern(to.ID, item.ID, ((InventoryItem)item).LootID));
        AudioManager.Play("SFX_Gem_Apply");
        GameWindows.Close(Object);
    }

    bool IsAbovePlayer(string what)
    {
        if (gem.Level <= Entity.mainPlayer?.Level) return false;
        UINotify.ShowError($"You must be level {gem.Level} to apply this {what}.", Glance);
        return true;
    }

    /// <summary>Whether the gem of an item cannot leave it, because it would go to the gem bag, and that is full.</summary>
    static bool LacksRoomForGemOf(Item owner)
    {
        if (owner.ItemPattern is not { IsKept: true } || Entity.myPlayerData.playerInventory.PatternCount < Inventory.GemSlots)
            return false;
        UINotify.ShowError("Your gem inventory is full.", Glance);
        return true;
    }

    void BuyGemOntoSelection(ShopItem offer, InventoryItem to)
    {
        if (!IsAbovePlayer("gem") && !LacksRoomForGemOf(to))
            Ask("Buy Gem", GemWords.Buy(offer, to), "Buy", "SFX_Gem_Apply", new RequestBuyGem(offer.shopID, offer.ShopItemID, to.ID));
    }

    void ApplyTraitToSelection(ShopItem trait, InventoryItem to)
    {
        if (to.ItemPattern is not { } taker) return;
        if (GemWords.TraitRefusal(trait, taker) is { } why) UINotify.ShowError(why, Glance);
        else
            Ask("Apply Trait", GemWords.ApplyTrait(trait, to), "Apply", "SFX_Trait_Apply",
                new RequestApplyTrait(trait.shopID, trait.ShopItemID, GemID.Of(to)));
    }

    void TransferToSelection(InventoryItem to)
    {
        if (!GemUpgrade.IsTransferTarget(gem, to.ItemPattern)) return;
        string question = $"Move upgrades to {to.Name}? It becomes +{GemUpgrade.TransferResult(gem, to.ItemPattern!)}. "
            + "This gem and its traits are destroyed.";
        Ask("Move Upgrades", question, "Move", UIConfirmation.DefaultYesSound,
            new RequestTransferPatternUpgrade(GemID.Of(item), GemID.Of(to)));
    }

    /// <summary>Asks, sends the request, and closes the window.</summary>
    void Ask(string title, string question, string yes, string sound, GemRequest request)
    {
        UIConfirmation.Ask(title, question, yes, () =>
        {
            PendingRequests.Send(request);
            if (this.IsAlive()) GameWindows.Close(Object);
        }, "Cancel", yesSound: sound);
    }

    /// <summary>Takes the gem out of the loot bag; or its first trait out of the gem.</summary>
    [Bindable]
    public void KeepPattern()
    {
        if (item is InventoryItem { LootID: >= 0 } found) Loot.MoveToInv(found);
        else RemoveTraitClicked();
    }

    void RemoveTraitClicked()
    {
        if (gem.TraitList is [var trait, ..])
            Ask("Remove Trait", GemWords.RemoveTrait(trait), "Remove", "SFX_Trait_Remove",
                new RequestRemoveTrait(trait.ID, GemID.Of(item)));
    }

    /// <summary>Turns a gem into dust; or takes it out of its item.</summary>
    [Bindable]
    public void DeleteClicked()
    {
        if (IsInItem) RemoveGemClicked();
        else if (item is InventoryItem asked)
            UIConfirmation.Ask("Dust Gem", $"Dust {gem.DisplayName} for {gem.Dust:N0} dust? The gem is destroyed.",
                "Yes", () => PendingRequests.Send(new RequestDustPattern(asked.ID, asked.LootID)), "No");
    }

    void RemoveGemClicked()
    {
        if (!LacksRoomForGemOf(item))
            Ask("Remove Gem", $"Remove {gem.DisplayName} from this item? The gem moves to your gem inventory.", "Remove", "SFX_Gem_Remove",
                new RequestItemDefaultPattern(item.ID));
    }

    [Bindable]
    public void UpgradeClicked()
    {
        if (GemUpgrade.CanUpgrade(gem)) SetUpgradeScreen(true);
    }

    [Bindable]
    public void UpgradeConfirmClicked()
    {
        if (GemUpgrade.CanUpgrade(gem)) PendingRequests.Send(new RequestUpgradePattern(GemID.Of(item)));
    }

    /// <summary>Lets the player choose the gem that gets the upgrades of this one.</summary>
    [Bindable]
    public void TransferClicked()
    {
        if (!GemUpgrade.CanTransfer(gem)) return;
        (transferMode, selectedItem) = (true, null);
        Extend();
    }

    [Bindable]
    public void RerollClicked()
    {
        if (!GemUpgrade.CanReroll(gem)) return;
        var asked = GemID.Of(item);
        UIConfirmation.Ask("Reroll Gem",
            $"Roll new base stats for {GemUpgrade.RerollDust(gem):N0} Dust? You will see both and pick which to keep.",
            "Reroll", () => PendingRequests.Send(new RequestRerollPattern(asked)), "Cancel");
    }

    [Bindable] public void KeepOldClicked() => ResolveReroll(false);
    [Bindable] public void TakeNewClicked() => ResolveReroll(true);

    void ResolveReroll(bool take)
    {
        if (rerollCandidate == null) return;
        SendRerollChoice(take);
        Refresh();
        LeadIn();
    }

    void SendRerollChoice(bool take)
    {
        rerollCandidate = null;
        Tellum.Instance?.sendRequest(new RequestRerollPatternChoice(GemID.Of(item), take));
    }
}
