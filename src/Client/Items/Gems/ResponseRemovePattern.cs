namespace Everglow.Items;

public sealed class ResponseRemovePattern : Response
{
    public int CharPatternID;

    public ResponseRemovePattern() => Cmd = "removePattern";
}
