/*
 * Keeps the sponsors of an item from a "getItemSponsors" answer in SessionState under its ItemID,
 * then raises a signal with the whole answer. The chat command sends the request for them.
 */
using Everglow.Entities;

namespace Everglow.Items;

public sealed class ResponseItemSponsors : Response
{
    public List<string>? Sponsors;
    public int ItemID;

    public ResponseItemSponsors() => Cmd = "getItemSponsors";

    public static Signal<ResponseItemSponsors> OnSponsorsReceived { get; } = new();

    /// <summary>Remembers them until the end of the visit.</summary>
    public override void Execute()
    {
        // Stored before the signal, so listeners find the entry; null becomes an empty list.
        SessionState.ItemSponsors[ItemID] = Sponsors ?? [];
        OnSponsorsReceived.Raise(this);
    }

    [ChatCommand("getitemsponsors", Access = Access.Vip)]
    static void HandleGetItemSponsors(string[] words)
    {
        if (words is [_, not "", ..]) Tellum.Instance?.sendRequest(new RequestItemSponsors(Util.Whole(words[1])));
        else Log.Info("Error: Item id required");
    }
}
