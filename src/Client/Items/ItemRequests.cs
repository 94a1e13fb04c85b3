/*
 * Turns what the player does with items into server commands: each class hands a command name and
 * its arguments to the base constructor. Where IsAnswer is overridden, it compares the response
 * with the IDs that were sent, or with the main player, so that a response about something else is
 * not taken for the answer. WhenUnanswered gives the text for an answer that fails to come, or
 * null for no text.
 */
using Everglow.Entities;

namespace Everglow.Items;

// Shops, bank, equipment and enhancements.

public sealed class RequestLoadShop : Request<ResponseLoadShop>
{
    readonly int id;

    public RequestLoadShop(int id) : base("loadShop", id) => this.id = id;
    public RequestLoadShop(int id, int filter) : base("loadShop", id, filter) => this.id = id;

    /// <summary>
    /// A response without a shop yields null here, which equals no id, so it does not count as the
    /// answer.
    /// </summary>
    public override bool IsAnswer(ResponseLoadShop response) => response.shop?.shopID == id;
    public override bool IsRefusedInChat => true;
}

public sealed class RequestLoadHairShop(string id) : Request<ResponseLoadHairShop>("loadHairShop", id)
{
    public override bool IsRefusedInChat => true;
}

/// <summary>
/// Asking for item 7 is answered by a Bought with ID 7, or by no Bought at all, because itemID then
/// takes its place and matches itself. A drop does not count, even of the same item.
/// </summary>
public sealed class RequestBuyItem(int itemID, int shopID, int shopItemID) : Request<ResponseBuyItem>("buyItem", itemID, shopID, shopItemID)
{
    /// <summary>A refusal names no item.</summary>
    public override bool IsAnswer(ResponseBuyItem response) => !response.IsDrop && (response.Bought?.ID ?? itemID) == itemID;
    public override string WhenUnanswered() => MaybePaid;
    /// <summary>Who would try again might pay twice.</summary>
    internal const string MaybePaid = "The server has not answered. You may have paid all the same: signing in again shows it.";
}

public sealed class RequestSellItem(int itemID, int quantity) : Request<ResponseSellItem>("sellItem", itemID, quantity);
public sealed class RequestLoadBank() : Request<ResponseLoadBank>("loadBank");

public sealed class RequestBankToInv(int itemID) : Request<ResponseBankToInv>("bankToInv", itemID)
{
    public override bool IsAnswer(ResponseBankToInv response) => response.bankID == itemID;
    public override bool IsRefusedInChat => true;
}

/// <summary>
/// The command is named from the bank's side, bankFromInv, and the answer is matched by invID,
/// where the opposite direction uses bankID.
/// </summary>
public sealed class RequestInvToBank(int itemID) : Request<ResponseInvToBank>("bankFromInv", itemID)
{
    public override bool IsAnswer(ResponseInvToBank response) => response.invID == itemID;
    public override bool IsRefusedInChat => true;
}

public sealed class RequestBankSwap(int invID, int bankID) : Request<ResponseBankSwap>("bankSwapInv", invID, bankID)
{
    /// <summary>
    /// Both IDs must agree: a swap of 5 with 8 does not answer a request to swap 5 with 9.
    /// </summary>
    public override bool IsAnswer(ResponseBankSwap response) => response.invID == invID && response.bankID == bankID;
    public override bool IsRefusedInChat => true;
}

/// <summary>
/// Takes the general Response because two types can answer. Worn equipment counts only if the named
/// player is the main player, and a house counts by its command alone; neither check compares the
/// item ID.
/// </summary>
public sealed class RequestEquipItem(int itemID) : Request<Response>("equipItem", itemID)
{
    /// <summary>Houses have an answer of their own.</summary>
    public override bool IsAnswer(Response response) =>
        response is ResponseEquipItem worn ? Entity.getPlayerByTargetString(worn.player) is { isMainPlayer: true }
        : response.Cmd == "equipHouse";

    public override bool IsRefusedInChat => true;
}

public sealed class RequestUnequipItem(int itemID) : Request<ResponseUnequipItem>("unequipItem", itemID)
{
    /// <summary>
    /// An unequip response about another player is passed over; the item ID is not compared.
    /// </summary>
    public override bool IsAnswer(ResponseUnequipItem response) => Entity.getPlayer(response.uid) is { isMainPlayer: true };
    public override bool IsRefusedInChat => true;
}

public sealed class RequestGetClassSkills(int itemID) : Request<ResponseClassSkills>("getClassSkills", itemID)
{
    public override bool IsAnswer(ResponseClassSkills response) => response.ItemID == itemID;
    public override bool IsRefusedInChat => true;
}

public sealed class RequestEquipBest() : Request("equipBest", new List<string>());
public sealed class RequestGetEquip() : Request("getEquip", new List<string>());

public sealed class RequestUseSpellstone(int itemID, string targetString) : Request("useSpellstone", itemID, targetString);

public sealed class RequestRemoveItem(int itemID, int quantity) : Request<ResponseTurnIn>("removeItem", itemID, quantity)
{
    /// <summary>
    /// One entry with this ID is enough, whatever else the list holds. Comparing with true makes a
    /// missing list count as no match.
    /// </summary>
    public override bool IsAnswer(ResponseTurnIn response) => response.items?.Exists(item => item.ID == itemID) == true;
    public override bool IsRefusedInChat => true;
}

public sealed class RequestItemQuery(int itemID) : Request("itemQuery", itemID);

public sealed class RequestItemSponsors(int itemID) : Request<ResponseItemSponsors>("getItemSponsors", itemID)
{
    public override bool IsAnswer(ResponseItemSponsors response) => response.ItemID == itemID;
    public override string? WhenUnanswered() => null;
}

public sealed class RequestEquipEnh(RequestEquipEnh.enhType type, int target, int quantity) : Request("equipEnh", type, target, quantity)
{
    /// <summary>
    /// Values follow the order of the names, Fighter 0 to Neutral 4, so a name inserted between
    /// them shifts those after it.
    /// </summary>
    public enum enhType { Fighter, Rogue, Healer, Mage, Neutral }
}

public sealed class RequestRemoveEnh(int itemID) : Request("removeEnh", itemID);
public sealed class RequestLootEnh(int itemID) : Request("getenhloot", itemID);
public sealed class RequestDustEnh(int itemID) : Request("dustenhloot", itemID);

public sealed class RequestGetDailyRewards() : Request("getDailyRewards", new List<string>());
public sealed class RequestClaimDailyReward() : Request("claimDailyReward", new List<string>());

public sealed class RequestGetMonDrops(int monsterID) : Request<ResponseGetMonDrops>("getMonDrops", monsterID)
{
    public override bool IsAnswer(ResponseGetMonDrops response) => response.monID == monsterID;
    public override string? WhenUnanswered() => null;
}
