/*
 * Receives what a monster drops and passes it on with the monster's ID through OnDropsReceived.
 * The chat command "mondrops" asks for the drops of the player's target and prints the answer as a
 * notice. MonDropItem decides whether a drop is shown and words its quantity and rate; the rate is
 * printed only for players with enough access.
 */
using Everglow.Entities;
using Everglow.Ui;
using Newtonsoft.Json;

namespace Everglow.Items;

public sealed class ResponseGetMonDrops : Response
{
    public int monID;
    public List<MonDropItem>? ItemDrops;

    public ResponseGetMonDrops() => Cmd = "getMonDrops";

    /// <summary>The access level that a player needs to see drop rates.</summary>
    public const int DropRateLevel = Access.Insider;

    public static Signal<(int Monster, List<MonDropItem>? Drops)> OnDropsReceived { get; } = new();
    public static bool CanSeeDropRates => Entity.mainPlayer is { } player && player.hasAccess(DropRateLevel);

    public override void Execute()
    {
        Log.Info("Received MonDrop Data: " + JsonConvert.SerializeObject(this, Wire.serializersetting));
        OnDropsReceived.Raise((monID, ItemDrops));
    }

    [ChatCommand("mondrops")]
    static void HandleMonDrops()
    {
        // Having no player, no target or a target that is not a monster all end in this notice.
        if (Entity.mainPlayer?.target is not Monster monster) ChatLines.Notice("Target a monster first.");
        else PendingRequests.Send(new RequestGetMonDrops(monster.ID), answer =>
        {
            // A null answer prints nothing, while an answer without drops prints "none".
            if (answer != null) PrintMonDrops(monster, answer.ItemDrops ?? []);
        });
    }

    static void PrintMonDrops(Monster monster, List<MonDropItem> drops)
    {
        // IsShown also rules out a null ItemData, which the next step relies on.
        var lines = drops.Where(static drop => drop.IsShown)
            .Select(static drop => $"\n    {drop.ItemData!.Name}{drop.QuantityText}{(CanSeeDropRates ? $"  {drop.RateText}" : "")}");
        ChatLines.Notice($"Drops for {monster.Name}:{string.Concat(lines.DefaultIfEmpty(" none"))}");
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

    public bool IsShown => this is { ItemData: not null, Hide: false };
    /// <summary>
    /// Quantity 1 with QtyMax 3 gives " x1-3", 2 with 2 gives " x2", and 1 with 1 gives nothing.
    /// </summary>
    public string QuantityText => Quantity < QtyMax ? $" x{Quantity}-{QtyMax}" : Quantity > 1 ? $" x{Quantity}" : "";
    /// <summary>
    /// Rate is a fraction of 1: 0.125 becomes 12.5%, with two decimals at most.
    /// </summary>
    public string RateText => $"{Rate * 100:0.##}%";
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
