using Everglow.Assets;

namespace Everglow.Items;

public sealed class ResponseLoadHairShop : Response
{
    public int HairShopID;
    public List<ResponseLoadHairShop.RawHair>? hair;

    public ResponseLoadHairShop() => Cmd = "loadHairShop";

    /// <summary>One hair style on offer.</summary>
    public sealed class RawHair
    {
        public int HairID;
        public string? sFile;
        public string? sName;
        public string? sGen;
        public AssetBundleData? bundle;
    }
}
