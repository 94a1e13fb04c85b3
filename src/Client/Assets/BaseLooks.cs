using Newtonsoft.Json;

namespace Everglow.Assets;

/// <summary>What everybody may begin in, as the web API lists it: an outfit for each class, hair, and the figure under it.</summary>
public sealed class BaseLooks
{
    public sealed class HairInfo
    {
        public int ID;
        public string? Name;
        public string? Filename;
        public string? Gender;
        public AssetBundleData? Bundle;
    }

    public List<Item> items = [];
    public List<HairInfo> hairs = [];
    public AssetBundleData? character_bundle;

    /// <summary>Asks for them; without an answer that makes sense the lists are empty.</summary>
    public static Task<BaseLooks> Load()
    {
        var end = new TaskCompletionSource<BaseLooks>();
        var request = new WebCom { onError = _ => end.TrySetResult(new()) };
        request.LoadCompleted += reply =>
        {
            BaseLooks? looks = null;
            try { looks = JsonConvert.DeserializeObject<BaseLooks>(reply.receivedText); }
            catch (JsonException error) { Log.Error(error.Message); }
            end.TrySetResult(looks ?? new());
        };
        request.Send(Main.WebApiURL + "Data/GetBaseClasses");
        return end.Task;
    }
}
