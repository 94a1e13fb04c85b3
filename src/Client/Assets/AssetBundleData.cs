namespace Everglow.Assets;

/// <summary>Names one archive of content and its versions.</summary>
public sealed class AssetBundleData
{
    public int ID;
    public string? Name;
    public string? Filename;
    public int VersionContent;
    public int VersionStage;
    public int VersionLive;
    public bool Dirty;

    public AssetBundleData() { }
    public AssetBundleData(string filename) => Filename = filename;
}
