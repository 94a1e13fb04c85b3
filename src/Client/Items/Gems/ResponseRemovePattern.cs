namespace Everglow.Core.Comm.Messages;

public sealed class ResponseRemovePattern : Response
{
    public int CharPatternID;

    public ResponseRemovePattern() => Cmd = "removePattern";
}
