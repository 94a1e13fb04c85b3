using Everglow.Entities;

namespace Everglow.Items;

public sealed class ResponseUpdatePattern : Response
{
    public bool Success;
    public string? errorMessage;
    public int ItemID;
    public Pattern? pattern;
    public TotalStats? stats;
    public bool silent;

    public ResponseUpdatePattern() => Cmd = "UpdatePattern";
}
