using Newtonsoft.Json;

namespace Everglow.Assets;

/// <summary>Records of archives by their number, fetched once for each visit to the login.</summary>
public static class AssetBundleDataLoader
{
    static readonly Dictionary<int, AssetBundleData> assetBundleDatas = [];

    static string api_url => Main.WebApiURL + "data/GetAssetBundlesByIDs";

    public static void ClearCache() => assetBundleDatas.Clear();

    /// <summary>Delivers the record of each number, in their order; at once when all are known.</summary>
    /// <param name="OnFailed">Told instead when they cannot be had, so that nobody waits for ever.</param>
    public static void Load(IReadOnlyList<int> IDs, Action<List<AssetBundleData>> OnDataLoaded, Action<string>? OnFailed = null)
    {
        var missing = IDs.Where(id => !assetBundleDatas.ContainsKey(id)).Distinct().ToList();
        if (missing.Count == 0)
        {
            OnDataLoaded(Known(IDs));
            return;
        }
        var request = new WebCom { onError = OnFailed };
        request.LoadCompleted += reply =>
        {
            try
            {
                if (reply.receivedText == "") throw new FormatException("the answer is empty");
                foreach (var record in JsonConvert.DeserializeObject<List<AssetBundleData>>(reply.receivedText) ?? []) assetBundleDatas.TryAdd(record.ID, record);
                OnDataLoaded(Known(IDs));
            }
            catch (Exception error)
            {
                Log.Error("Error Deserializing BG Bundle Data:");
                Log.Error(error.ToString());
                OnFailed?.Invoke(error.Message);
            }
        };
        request.Send($"{api_url}?ids={string.Join(',', missing)}");
    }

    static List<AssetBundleData> Known(IEnumerable<int> ids) => [.. ids.Select(id => assetBundleDatas[id])];
}
