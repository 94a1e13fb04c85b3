using System.Numerics;
using Everglow.Editing;
using Everglow.Entities;
using Everglow.Staff;
using Everglow.Ui;
using Everglow.World;
using Newtonsoft.Json;

namespace Everglow.Tools;

/// <summary>Moves and turns pads. The server takes only whole pads, so it is asked for them first.</summary>
static class PadMoves
{
    /// <param name="From">Where the server had it when staff began.</param>
    /// <param name="To">Null for one that only turns.</param>
    sealed record PadMove(int Pad, Vector2 From, Vector2? To, bool Turns);

    [PerVisit] static readonly List<PadMove> waiting = [];

    /// <summary>Moves that were neither sent nor given up, by the numbers of their maps.</summary>
    static Drafts Unsent => new("moves", goWithWorld: true, Entity.mainPlayer?.Name ?? "");

    static int Map => Area.currentArea?.ID ?? 0;

    /// <inheritdoc cref="PadMove"/>
    public static void SavePadPosition(int pad, Vector2 from, Vector2? to, bool turns) => Save([new(pad, from, to, turns)]);

    /// <summary>Saves what was still to be saved when the map loaded again, or the connection was lost.</summary>
    public static void GoOn()
    {
        if (waiting.Count > 0 || Entity.mainPlayer?.hasAccess(Access.Staff) != true || Unsent.Find(Map) is not { } left) return;
        Save(JsonConvert.DeserializeObject<List<PadMove>>(left.Work)!);
    }

    static void Keep(List<PadMove> moves)
    {
        if (moves.Count == 0) Unsent.Drop(Map);
        else Unsent.Keep(Map, new(JsonConvert.SerializeObject(moves)));
    }

    static void Save(List<PadMove> moves)
    {
        waiting.AddRange(moves);
        Keep(waiting);
        ResponseMapPadData.PendingConsumer = SaveAll;
        PendingRequests.Send(new RequestGetMapSapwns(), static answer =>
        {
            if (answer != null) return;
            ResponseMapPadData.PendingConsumer = null;
            Forget("the server has not answered");
        });
    }

    public static void Forget(string reason)
    {
        if (waiting.Count == 0) return;
        foreach (var move in waiting) Toaster.Toast($"Couldn't move pad {move.Pad}: {reason}.");
        waiting.Clear();
        Keep(waiting);
    }

    static void SaveAll(ResponseMapPadData answer)
    {
        var contested = new List<PadMove>();
        foreach (var move in waiting)
            if (answer.padData?.GetValueOrDefault(move.Pad) is not { } pad)
                Toaster.Toast($"Couldn't move pad {move.Pad}: it wasn't in this map's pad data.");
            else if (move.To is { } to && !IsAt(pad, move.From) && !IsAt(pad, to)) contested.Add(move with { From = new(pad.X, pad.Y) });
            else Save(pad, move);
        Keep(waiting.FindAll(move => contested.Exists(one => one.Pad == move.Pad)));
        waiting.Clear();
        if (contested.Count > 0) AskWhichCount(contested);
    }

    static bool IsAt(PadData pad, Vector2 place) => Num.Near(pad.X, place.X) && Num.Near(pad.Y, place.Y);

    static void AskWhichCount(List<PadMove> moves) => UIConfirmation.Ask("Moved Monster", $"""
        Meanwhile, somebody else has moved the same.

        {string.Join('\n', moves.Select(static it => VersionQuestion.Both($"Pad {it.Pad}", Write(it.To!.Value), Write(it.From))))}

        Which place do you want to save?
        """, "Mine", () => Save(moves), "The server's", () =>
    {
        if (!UIConfirmation.IsAnswered) return;    // the map loads again, and they are asked anew
        Keep([]);
        foreach (var move in moves) Toaster.Toast($"Pad {move.Pad} stays at {Write(move.From)}.");
    });

    static string Write(Vector2 place) => $"{place.X:0.##}, {place.Y:0.##}";

    static void Save(PadData pad, PadMove move)
    {
        if (move.To is { } to) (pad.X, pad.Y) = (to.X, to.Y);
        if (move.Turns) pad.Direction = pad.Direction == Entity.Direction.Left ? Entity.Direction.Right : Entity.Direction.Left;
        PendingRequests.Send(new RequestSavePad(move.Pad, JsonConvert.SerializeObject(pad)), answer =>
        {
            // The server has told why not. It may answer several at once.
            if (answer is { success: false }) return;
            Toaster.Toast($"Pad {move.Pad} moved to {Write(new(pad.X, pad.Y))}{(move.Turns ? $" facing {pad.Direction}" : "")}.");
        });
    }
}
