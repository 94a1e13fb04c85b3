using Everglow.Audio;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Ui;

namespace Everglow.Items;

// What the player does with own items, and with those in the loot bag.
public sealed partial class ItemPreviewNew
{
    const string Refused = "SFX_Error";

    [Bindable]
    public void ActionClicked()
    {
        if (pMode == previewMode.Sell) Sell();
        else if (pMode == previewMode.Buy) Buy();
        else if (item is not InventoryItem own) return;
        else if (inLoot) Keep(own);
        else Use(own);
    }

    void Keep(InventoryItem found)
    {
        Loot.MoveToInv(found);
        AudioManager.Play("SFX_Loot_KeepOne");
        CloseClicked();
    }

    void Use(InventoryItem own)
    {
        if (own.ItemType == iType.Spellstone)
        {
            Tellum.Instance?.sendRequest(new RequestUseSpellstone(own.ID, Entity.mainPlayer?.target?.TargetString ?? ""));
            Inventory.PlayItemSound("SFX_Use", own);
            CloseClicked();
        }
        else if (own.EquipSpot == EquipSpots.House) EquipHouseWithConfirm(own);
        else if (!own.Equipped && own.MobileCompatibility == 0)
            UIMessageBox.Show("Item Not Converted", "Thank you for letting the team know want this prioritized.");
        else if (LacksGem(own)) PowerUp(own);
        else if (Refusal(own, Entity.mainPlayer) is var (title, why)) UIMessageBox.Show(title, why, Refused);
        else if (own.Equipped) PendingRequests.Send(new RequestUnequipItem(own.ID));
        else PendingRequests.Send(new RequestEquipItem(own.ID));
    }

    /// <summary>Why the player cannot change what is worn now; null if nothing prevents it.</summary>
    internal static (string Title, string Why)? Refusal(InventoryItem own, Player? wearer) =>
        !own.Equipped && own.UpgradeOnly && wearer?.isMember() != true ? ("Upgrade Only", "You must be a Member to equip this item.")
        : wearer?.isMonTransformed == true ? ("Equip", "You can not change equipment while transformed.")
        : !own.Equipped && wearer?.currentState == Entity.State.Combat ? ("Class Equip", "You can not change equipment in combat.")
        : null;

    void PowerUp(InventoryItem own)
    {
        AudioManager.Play("SFX_PowerUp");
        PendingRequests.Send(new RequestItemDefaultPattern(own.ID));
        Run(CloseAfterPowerup());
    }

    IEnumerator<Wait> CloseAfterPowerup()
    {
        yield return Wait.Seconds(0.1f);
        CloseClicked();
    }

    /// <summary>Asks whether the player wants to live in another of his houses.</summary>
    /// <param name="losesChanges">Whether the room that he furnishes now is not saved.</param>
    public static void EquipHouseWithConfirm(InventoryItem house, bool losesChanges = false)
    {
        if (house.Equipped)
        {
            UINotify.Show($"You live in {house.Name} already.");
            return;
        }
        if (house.MobileCompatibility != 1)
        {
            UIMessageBox.Show("Not Converted", "This house has not yet been converted.");
            return;
        }
        UIConfirmation.Ask("Equip House", losesChanges
            ? "Equipping a new house will discard any unsaved changes to your current layout. Continue?"
            : "Are you sure you want to equip this house? Your current house will retain its furniture and items.",
            "Equip", () => PendingRequests.Send(new RequestEquipItem(house.ID)), "Cancel", blocksScreen: false);
    }

    [Bindable]
    public void DeleteClicked()
    {
        // Another item may be shown by the time the player answers.
        if (item is not InventoryItem asked) return;
        if (inLoot)
            Ask("Discard Item", $"Are you sure you want to discard {asked.Name}? This can not be undone.", "SFX_Loot_Discard",
                () => Discard(asked));
        else if (MayDelete(asked))
            Ask("Delete Item", $"Are you sure you want to delete {asked.Name}?", Inventory.ItemSound("SFX_Delete", asked), () =>
            {
                // It may have been put on meanwhile.
                if (MayDelete(asked)) PendingRequests.Send(new RequestRemoveItem(asked.ID, 1));
            });
    }

    static bool MayDelete(InventoryItem asked)
    {
        string? why = Entity.myPlayerData.playerInventory.IsItemEquipped(asked.ID) ? "You can not delete equipped Items"
            : asked.Coins ? "You can not delete GM Items." : null;
        if (why != null) UIMessageBox.Show("Whoops!", why, Refused);
        return why == null;
    }

    static void Ask(string title, string question, string sound, Action yes) =>
        UIConfirmation.Ask(title, question, "Yes", yes, "No", yesSound: sound);

    void Discard(InventoryItem asked)
    {
        Loot.DiscardItem(asked);
        if (this.IsAlive() && item == asked) CloseClicked();
    }

    /// <summary>Opens the gem of the item over this page.</summary>
    [Bindable] public void EnhClicked() => PatternPreview.Open(item);

    [Bindable] public void QuickslotClicked() => Entity.myPlayerData.playerInventory.SetQuickslotSpellstone(IsOnQuickslot ? 0 : item.ID);
}
