namespace Everglow.World;

public sealed class ResponseRandomStatues : Response
{
    public int Gen;
    public List<int>? Cids;
    public List<string>? Names;

    public ResponseRandomStatues() => Cmd = "getRandomStatues";

    /// <summary>Only the map that asked for them uses them.</summary>
    public override void Execute() { }
}
