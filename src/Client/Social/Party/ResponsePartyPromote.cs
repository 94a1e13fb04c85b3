namespace Everglow.Social;

public sealed class ResponsePartyPromote : Response
{
    public string? Owner;

    public ResponsePartyPromote() => Cmd = "pp";

    public override void Execute() => Party.SetLeader(Owner);
}
