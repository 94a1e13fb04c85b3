namespace Everglow.World;

public sealed class ResponseGenerateStatue : Response
{
    public bool Success;
    public int ItemID;
    public string? Message;
    public int CooldownRemainingMs;

    public ResponseGenerateStatue() => Cmd = "generateStatue";
}
