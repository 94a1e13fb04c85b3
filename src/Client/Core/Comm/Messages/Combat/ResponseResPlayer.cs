namespace Everglow.Core.Comm.Messages;

public sealed class ResponseResPlayer : Response
{
    public string? unm;
    public int HP;
    public int MaxHP;

    public ResponseResPlayer() => Cmd = "playerRes";
}
