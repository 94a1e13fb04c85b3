using Everglow.Entities;

namespace Everglow.Items;

public sealed class ResponseBuyPattern : Response
{
    public PatternItem? patternItem;
    public bool Success;
    public int Cost;

    public ResponseBuyPattern() => Cmd = "buyPattern";
}
