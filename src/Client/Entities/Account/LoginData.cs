using Everglow.Assets;
using Newtonsoft.Json;

namespace Everglow.Entities;

/// <summary>The web's answer to a sign-in.</summary>
public sealed class LoginData : IWhole
{
    public bool bSuccess;
    public string? sMsg;
    public Account? account;
    /// <summary>The archives that the client may load, in the order in which they came.</summary>
    public Dictionary<string, AssetBundleData>? bundles;
    public List<ServerSelectData>? servers;

    /// <summary>The shared parts of all characters.</summary>
    [JsonIgnore] public AssetBundleData? Characters_Bundle => bundles?.GetValueOrDefault("Characters");
}
