using Everglow.Assets;

namespace Everglow.Items;

public sealed class ResponseLoadHairShop : Response
{
    public int HairShopID;
    public List<ResponseLoadHairShop.RawHair>? hair;

    public ResponseLoadHairShop() => Cmd = "loadHairShop";

    [ChatCommand("hairshop", Access = Access.Vip)]
    static void HandleHairShop(string[] words)
    {
        if (words is [_, not "", ..]) Tellum.Instance?.sendRequest(new RequestLoadHairShop(words[1]));
        else Log.Info("Error: hair shop id required");
    }

    /// <summary>One hair style of the shop.</summary>
    public sealed class RawHair
    {
        public int HairID;
        public string? sFile;
        public string? sName;
        public string? sGen;
        public AssetBundleData? bundle;
    }
}
