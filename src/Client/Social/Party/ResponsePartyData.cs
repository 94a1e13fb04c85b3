namespace Everglow.Social;

public sealed class ResponsePartyData : Response
{
    public List<PartyMemberData>? members;
    public string? owner;
    public int pid;

    public ResponsePartyData() => Cmd = "pa";

    public override void Execute() => Party.UpdatePartyData(members ?? [], owner);
}

public sealed class PartyMemberData
{
    public string? name;
    public string? map;
    public int accessLevel;
}
