namespace Everglow.Core.Comm.Messages;

public sealed class ResponseCacheReloaded : Response
{
    public string? rType;

    public ResponseCacheReloaded() => Cmd = "cacheReloaded";
}
