using System.Numerics;
using Everglow.Entities;
using Everglow.Staff;
using Everglow.Ui;
using Newtonsoft.Json;

namespace Everglow.Tools;

/// <summary>Moves and turns pads. The server takes only whole pads, so it is asked for them first.</summary>
static class PadMoves
{
    /// <param name="To">Null for one that only turns.</param>
    sealed record PadMove(int Pad, Vector2? To, bool Turns);

    [PerVisit] static readonly List<PadMove> waiting = [];

    public static void SavePadPosition(int pad, Vector2? to, bool turns)
    {
        waiting.Add(new(pad, to, turns));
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
        foreach (var move in waiting) Toaster.Toast($"Couldn't move pad {move.Pad}: {reason}.");
        waiting.Clear();
    }

    static void SaveAll(ResponseMapPadData answer)
    {
        foreach (var move in waiting)
            if (answer.padData?.GetValueOrDefault(move.Pad) is { } pad) Save(pad, move);
            else Toaster.Toast($"Couldn't move pad {move.Pad}: it wasn't in this map's pad data.");
        waiting.Clear();
    }

    static void Save(PadData pad, PadMove move)
    {
        if (move.To is { } to) (pad.X, pad.Y) = (to.X, to.Y);
        if (move.Turns) pad.Direction = pad.Direction == Entity.Direction.Left ? Entity.Direction.Right : Entity.Direction.Left;
        Tellum.Instance?.sendRequest(new RequestSavePad(move.Pad, JsonConvert.SerializeObject(pad)));
        Toaster.Toast($"Pad {move.Pad} moved to {pad.X:0.##}, {pad.Y:0.##}{(move.Turns ? $" facing {pad.Direction}" : "")}.");
    }
}
