/*
 * Hands itself to the subscribers of OnSponsorsReceived, so that they get ItemID along with the
 * list, which may be null.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseItemSponsors : Response
{
    public List<string>? Sponsors;
    public int ItemID;

    public ResponseItemSponsors() => Cmd = "getItemSponsors";

    public static event Action<ResponseItemSponsors>? OnSponsorsReceived;

    public override void Execute() => OnSponsorsReceived?.Invoke(this);
}
