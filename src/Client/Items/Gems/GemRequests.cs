using Everglow.Entities;

namespace Everglow.Items;

/// <summary>Names a gem for the server: the item that it is set into, or its own number if it is loose. The other one is -1.</summary>
public readonly record struct GemID(int ItemID, int PatternID)
{
    /// <summary>The gem that a row of a list stands for: a loose one, or that of the item.</summary>
    public static GemID Of(Item item) => item is PatternInventoryItem ? new(-1, item.ID) : new(item.ID, -1);
}

/// <summary>A request that changes a gem. The answer is the gem, in its item or loose, or the reason why not.</summary>
public abstract class GemRequest(string cmd, GemID changed, params ReadOnlySpan<object?> parameters) : Request<Response>(cmd, parameters)
{
    public override bool IsAnswer(Response response) => response switch
    {
        ResponseUpdatePattern answer => !answer.Success || answer.ItemID == changed.ItemID,
        ResponseUpdateAllPatterns answer => answer.patterns?.Exists(IsAnswer) == true,
        ResponseAddOrUpdateItems answer => answer.patternItems?.Exists(gem => gem.CharPatternID == changed.PatternID) == true
            || answer.items?.Exists(item => item.ID == changed.ItemID) == true,
        ResponseGemCurrency answer => !answer.bSuccess,
        _ => false,
    };
}

public sealed class RequestEquipPattern(int itemID, int patternID, int lootID)
    : GemRequest("equipPattern", new(itemID, -1), itemID, patternID, lootID);
public sealed class RequestItemDefaultPattern(int itemID) : GemRequest("itemdefaultpattern", new(itemID, -1), itemID);

public sealed class RequestBuyGem(int shopID, int shopItemID, int itemID)
    : GemRequest("buyGem", new(itemID, -1), shopID, shopItemID, itemID)
{
    public override bool IsAnswer(Response response) =>
        response is ResponseBuyPattern or ResponseUpdatePattern { Success: false } or ResponseGemCurrency { bSuccess: false };
    public override string WhenUnanswered() => RequestBuyItem.MaybePaid;
}

public sealed class RequestApplyTrait(int shopID, int shopItemID, GemID gem)
    : GemRequest("applyTrait", gem, shopID, shopItemID, gem.ItemID, gem.PatternID);
public sealed class RequestRemoveTrait(int traitItemID, GemID gem) : GemRequest("removeTrait", gem, traitItemID, gem.ItemID, gem.PatternID);

public sealed class RequestUpgradePattern(GemID gem) : GemRequest("upgradePattern", gem, gem.ItemID, gem.PatternID)
{
    public override string WhenUnanswered() => RequestBuyItem.MaybePaid;
}

/// <summary>Moves the upgrades of a gem to another one, and destroys the first.</summary>
public sealed class RequestTransferPatternUpgrade(GemID from, GemID to)
    : GemRequest("transferPatternUpgrade", to, from.ItemID, from.PatternID, to.ItemID, to.PatternID);

public sealed class RequestRerollPattern(GemID gem) : GemRequest("rerollPattern", gem, gem.ItemID, gem.PatternID)
{
    public override bool IsAnswer(Response response) =>
        response is ResponseRerollPattern or ResponseUpdatePattern { Success: false } or ResponseGemCurrency { bSuccess: false };
    public override string WhenUnanswered() => RequestBuyItem.MaybePaid;
}

public sealed class RequestRerollPatternChoice(GemID gem, bool takesCandidate)
    : Request("rerollPatternChoice", gem.ItemID, gem.PatternID, takesCandidate);

public sealed class RequestDustPattern(int patternID, int lootID) : Request<ResponseDust>("dustPattern", patternID, lootID)
{
    public override bool IsAnswer(ResponseDust response) => response.CharPatternID == patternID;
}
