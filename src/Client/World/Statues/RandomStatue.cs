using Everglow.Engine.Graphics;

namespace Everglow.World;

/// <summary>A pedestal for a player whom the server chooses.</summary>
[ForArchives]
public sealed class RandomStatue : Component
{
    public enum PickStatueFrom { AnyRandomStatue, PlayerOnly, SpecificStatueID, RandomFromStatueIDs, HouseOwner }

    public PickStatueFrom pickStatueFrom;
    /// <summary>Players to choose from, such as "5, 6".</summary>
    public string StatueIDs = "";
    /// <summary>Shown while the picture loads, and if there is nobody.</summary>
    public Sprite? spriteIfNoStatue;
    public float scale = 1;
    public bool flip;
    public Engine.Text.Font? plateFont;

    DynamicStatue? statue;
    bool isAssigned;

    protected override void OnCreated()
    {
        RandomStatueClient.Live++;
        statue = Object.Get<DynamicStatue>() ?? Object.Add<DynamicStatue>();
        (statue.scale, statue.flip, statue.placeholder, statue.plateFont) = (scale, flip, spriteIfNoStatue, plateFont);
    }

    protected override void OnEnabled()
    {
        if (isAssigned || Game.Instance == null) return;
        statue?.ShowLoadingFlame();
        RandomStatueClient.Ask(this);
    }

    protected override void OnDestroyed() => RandomStatueClient.Forget(this);

    internal void Apply(int character, string name)
    {
        isAssigned = true;
        if (character < 1) statue?.ShowFallback(spriteIfNoStatue);
        else statue?.SetCid(character, name);
    }

    /// <summary>Whom it asks the server for: "0" for anybody, "me", or a player's number.</summary>
    /// <param name="taken">Players who stand on a pedestal already; the chosen one is added.</param>
    internal string Spec(HashSet<int> taken)
    {
        var ids = ParseIds(StatueIDs);
        int chosen = pickStatueFrom switch
        {
            PickStatueFrom.PlayerOnly => -1,
            PickStatueFrom.SpecificStatueID => ids.FirstOrDefault(),
            PickStatueFrom.RandomFromStatueIDs => PickFromList(ids, taken),
            PickStatueFrom.HouseOwner => RoomInstance,
            _ => 0,
        };
        return chosen < 0 ? "me" : chosen.ToString();
    }

    static List<int> ParseIds(string list) =>
        [.. list.Split(',').Select(static id => int.TryParse(id, out int number) ? number : 0).Where(static id => id > 0)];

    /// <summary>The owner of the house, whose number ends the name of the map.</summary>
    static int RoomInstance =>
        int.TryParse(Area.currentArea?.Name?.Split('-') is [_, .., var room] ? room : "", out int owner) ? Math.Max(0, owner) : 0;

    static int PickFromList(List<int> ids, HashSet<int> taken)
    {
        var free = ids.Where(id => !taken.Contains(id)).ToList();
        if (free.Count == 0) free = ids;
        if (free.Count == 0) return 0;
        int chosen = free[Random.Shared.Next(free.Count)];
        taken.Add(chosen);
        return chosen;
    }
}

/// <summary>Asks the server for the players of all pedestals of a map, many at once.</summary>
static class RandomStatueClient
{
    const int MaxPerRequest = 32;
    const float SendSpacing = 0.4f;

    [PerVisit] static readonly List<RandomStatue> pending = [];
    /// <summary>The players who have a pedestal in this map.</summary>
    [PerVisit] static readonly HashSet<int> assignedCids = [];
    /// <summary>The pedestals of each request. An answer counts whenever it comes.</summary>
    [PerVisit] static readonly Dictionary<int, List<RandomStatue>> asked = [];
    [PerVisit] static int lastGeneration;
    [PerVisit] static bool isSending;

    /// <summary>How many pedestals there are.</summary>
    public static int Live { get; set; }

    public static void Ask(RandomStatue spot)
    {
        if (!pending.Contains(spot)) pending.Add(spot);
        if (isSending || Game.Instance is not { } game) return;
        isSending = true;
        game.Run(Send());
    }

    public static void Forget(RandomStatue spot)
    {
        pending.Remove(spot);
        // The next map begins anew.
        if (--Live == 0) assignedCids.Clear();
    }

    static IEnumerator<Wait> Send()
    {
        // All pedestals that appear in one frame go into one request.
        yield return Wait.EndOfFrame;
        while (pending.Count > 0)
        {
            var batch = pending.Take(MaxPerRequest).ToList();
            pending.RemoveRange(0, batch.Count);
            var taken = assignedCids.ToHashSet();
            bool isAnswered = false;
            asked[++lastGeneration] = batch;
            PendingRequests.Send(new RequestRandomStatues(lastGeneration, batch.ConvertAll(spot => spot.Spec(taken)), assignedCids),
                _ => isAnswered = true);
            yield return Wait.Seconds(SendSpacing);
            yield return Wait.Until(() => isAnswered);
        }
        isSending = false;
    }

    public static void OnAssignments(ResponseRandomStatues answer)
    {
        if (!asked.Remove(answer.Gen, out var batch)) return;
        foreach (var (spot, character, i) in batch.Zip(answer.Cids ?? []).Select(static (pair, i) => (pair.First, pair.Second, i)))
        {
            if (!spot.IsAlive()) continue;
            if (character > 0) assignedCids.Add(character);
            spot.Apply(character, answer.Names?.ElementAtOrDefault(i) ?? "");
        }
    }
}
