namespace Everglow.Items;

public sealed class ResponseUpdateAllPatterns : Response
{
    public List<ResponseUpdatePattern>? patterns;

    public ResponseUpdateAllPatterns() => Cmd = "UpdateAllPatterns";
}
