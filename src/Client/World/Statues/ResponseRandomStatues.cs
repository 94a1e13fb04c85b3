namespace Everglow.World;

public sealed class ResponseRandomStatues : Response
{
    public int Gen;
    public List<int>? Cids;
    public List<string>? Names;

    public ResponseRandomStatues() => Cmd = "getRandomStatues";

    public override void Execute() => RandomStatueClient.OnAssignments(this);
}
