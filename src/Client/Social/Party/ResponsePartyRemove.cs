namespace Everglow.Social;

public sealed class ResponsePartyRemove : Response
{
    public int pid;
    public string? typ;
    public string? unm;

    public ResponsePartyRemove() => Cmd = "pr";

    public override void Execute() => Party.RemoveMember(unm, typ == "k");
}
