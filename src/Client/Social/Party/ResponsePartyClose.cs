namespace Everglow.Social;

public sealed class ResponsePartyClose : Response
{
    public int pid;

    public ResponsePartyClose() => Cmd = "pc";

    public override void Execute() => Party.ClearParty();
}
