using Everglow.World;

namespace Everglow.SignIn;

/// <summary>One variable that the web API gives all clients.</summary>
public sealed class GameVar
{
    public string? sInfo;
    public string? live;
    public string? test;

    /// <summary>The value for this client.</summary>
    [Newtonsoft.Json.JsonIgnore] public string Value => (Game.IsLiveClient ? live : test) ?? "";
}
