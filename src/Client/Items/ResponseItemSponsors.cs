namespace Everglow.Items;

public sealed class ResponseItemSponsors : Response
{
    public List<string>? Sponsors;
    public int ItemID;

    public ResponseItemSponsors() => Cmd = "getItemSponsors";

    public static Signal<ResponseItemSponsors> OnSponsorsReceived { get; } = new();

    public override void Execute() => OnSponsorsReceived.Raise(this);
}
