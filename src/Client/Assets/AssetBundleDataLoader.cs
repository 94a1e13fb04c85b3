namespace Everglow.Assets;

/// <summary>Records of archives by their number, fetched once for each visit to the login.</summary>
public static class AssetBundleDataLoader
{
    static readonly Dictionary<int, AssetBundleData> assetBundleDatas = [];

    public static void ClearCache() => assetBundleDatas.Clear();
}
