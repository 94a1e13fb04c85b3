namespace Everglow.Assets;

/// <summary>Records of archives by their number, fetched once for each visit to the login.</summary>
public static class AssetBundleDataLoader
{
    static readonly Dictionary<int, AssetBundleData> assetBundleDatas = [];

    static string api_url => Main.WebApiURL + "data/GetAssetBundlesByIDs";

    public static void ClearCache() => assetBundleDatas.Clear();

    /// <summary>Delivers the record of each number, in their order; at once when all are known.</summary>
    /// <param name="OnFailed">Called instead when they cannot be loaded, so that no caller waits for ever.</param>
    public static async void Load(IReadOnlyList<int> IDs, Action<List<AssetBundleData>> OnDataLoaded, Action<string>? OnFailed = null)
    {
        var missing = IDs.Where(id => !assetBundleDatas.ContainsKey(id)).Distinct().ToList();
        if (missing.Count == 0)
        {
            OnDataLoaded(Known(IDs));
            return;
        }
        var reply = await new WebCom { Answer = typeof(List<AssetBundleData>) }.Send($"{api_url}?ids={string.Join(',', missing)}");
        foreach (var record in reply.Read<List<AssetBundleData>>() ?? []) assetBundleDatas.TryAdd(record.ID, record);
        if (missing.TrueForAll(assetBundleDatas.ContainsKey)) OnDataLoaded(Known(IDs));
        else OnFailed?.Invoke(reply.Error ?? "not every archive asked for is known");
    }

    static List<AssetBundleData> Known(IEnumerable<int> ids) => [.. ids.Select(id => assetBundleDatas[id])];
}
