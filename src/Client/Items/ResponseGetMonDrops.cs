using Everglow.Entities;
using Newtonsoft.Json;

namespace Everglow.Items;

public sealed class ResponseGetMonDrops : Response
{
    public int monID;
    public List<MonDropItem>? ItemDrops;

    public ResponseGetMonDrops() => Cmd = "getMonDrops";

    /// <summary>The keys that a player needs to see how often things drop.</summary>
    public const int DropRateLevel = 20;

    public static Signal<(int Monster, List<MonDropItem>? Drops)> OnDropsReceived { get; } = new();
    public static bool CanSeeDropRates => Entity.mainPlayer is { } player && player.hasAccess(DropRateLevel);

    public override void Execute()
    {
        Log.Info("Received MonDrop Data: " + JsonConvert.SerializeObject(this, Wire.serializersetting));
        OnDropsReceived.Raise((monID, ItemDrops));
    }
}

public sealed class MonDropItem
{
    public int itemID;
    public int Quantity;
    public int QtyMax;
    public double Rate;
    public Item? ItemData;
    public bool Hide;
}

public sealed class MonDropQuest
{
    public int QuestID;
    public string? MsgFail;
    public string? MsgSuccess;
    public int QuestObjectiveID;
    public string? Name;
    public int Quantity;
    public int QtyMax;
    public double Rate;
    public int[]? mapIDs;
}
