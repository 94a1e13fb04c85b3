/*
 * Carries out the answer to a purchase. A refusal only shows its reason; a success is checked for
 * repetition, then the thing is added, listeners are told, the money is taken and a message may
 * follow. The answer brings its thing in one of three fields, and Bought picks from them in the
 * same order in which Execute adds them.
 */
using Everglow.Audio;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

public sealed class ResponseBuyItem : Response
{
    public const string BuyInBankWarning = "You already own this item. It is in your bank.";

    public InventoryItem? item;
    public HouseItem? houseItem;
    public InventoryItem? classItem;
    public bool IsDrop;
    public int Cost;
    public bool Success;
    public bool Show;
    public string? Message;
    public bool InBank;

    public ResponseBuyItem() => Cmd = "buyItem";

    /// <summary>Raised once the player has it, for quests that wait for it.</summary>
    public static Signal Added { get; } = new();

    /// <summary>Adds what was bought, and takes what it cost. One answer brings one thing.</summary>
    public override void Execute()
    {
        if (!Success)
        {
            if ((InBank ? BuyInBankWarning : Message) is { Length: > 0 } why) UIMessageBox.Show("Whoops!", why, "SFX_Error");
            return;
        }
        // The player pays once.
        if (PendingRequests.IsRepeated(this,
            static (before, now) =>
                now is { Bought: { } bought, IsDrop: false } && before.Bought?.CharItemID == bought.CharItemID && before.Cost == now.Cost))
            return;
        // Steps from here on change what the player has, so the check for a repeated answer has to
        // come first.
        AudioManager.Play("SFX_Shop_Buy");
        if (Show) UINotify.Show("Purchase successful!", 3);
        var data = Entity.myPlayerData;
        // Adding is raised before the inventory changes and Added after it, so their listeners see
        // the state before and after.
        ResponseAddOrUpdateItems.Adding.Raise();
        if (houseItem != null) data.addHouseItem(houseItem);
        else if (classItem != null) data.playerInventory.addClassItem(classItem);
        else if (item != null) data.playerInventory.addItem(item);
        ResponseAddOrUpdateItems.Added.Raise(item != null ? [item] : []);
        Added.Raise();
        // An answer without a thing has still raised the signals, but takes no money.
        if (Bought is not { } bought) return;
        // A drop costs nothing, unless it is a house item.
        if (!IsDrop || houseItem != null) data.Info?.Pay(Cost, bought.Coins);
        // No box while a question is open, or when the next press could buy another of a stackable
        // offer.
        if (Show && !UIConfirmation.IsAsking && !Shop.OffersMore(bought.ID))
            UIMessageBox.Show("Item Added!", "You received " + bought.Name);
    }

    internal InventoryItem? Bought => houseItem ?? classItem ?? item;
}
