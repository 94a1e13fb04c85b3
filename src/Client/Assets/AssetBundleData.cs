using Newtonsoft.Json;

namespace Everglow.Assets;

/// <summary>Names one archive of content and its versions.</summary>
public sealed class AssetBundleData
{
    const string Ending = ".ostrel3d";

    public int ID;
    public string? Name;
    /// <summary>Its path below the platform's folder.</summary>
    public string? Filename;
    public int VersionContent;
    public int VersionStage;
    public int VersionLive;
    public bool Dirty;

    public AssetBundleData() { }
    public AssetBundleData(string filename) => Filename = filename;

    /// <summary>The version for the servers that this client talks to.</summary>
    [JsonIgnore] public int version => Main.Instance?.Environment switch
    {
        null or BuildEnvironment.CONTENT => VersionContent,
        BuildEnvironment.STAGE => VersionStage,
        _ => VersionLive,
    };

    /// <summary>"maps/town.ostrel3d" at version 12 is "maps/town/12/town.ostrel3d".</summary>
    [JsonIgnore] public string VersionedFileName =>
        $"{Filename!.Replace(Ending, "")}/{version}/{Filename[(Filename.LastIndexOf('/') + 1)..]}";

    /// <summary>Names come from servers: they may not lead out of the archives' folder.</summary>
    [JsonIgnore] public bool IsAllowed =>
        !string.IsNullOrEmpty(Filename) && !Filename.StartsWith('/') && !Filename.Contains("..")
            && Filename.AsSpan().IndexOfAny("\\:?#%") < 0;
}
