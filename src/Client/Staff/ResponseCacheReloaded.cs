namespace Everglow.Staff;

public sealed class ResponseCacheReloaded : Response
{
    public string? rType;

    public ResponseCacheReloaded() => Cmd = "cacheReloaded";
}
