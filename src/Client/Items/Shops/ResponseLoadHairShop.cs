using Everglow.Assets;
using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.Items;

public sealed class ResponseLoadHairShop : Response
{
    public int HairShopID;
    public List<ResponseLoadHairShop.RawHair>? hair;

    public ResponseLoadHairShop() => Cmd = "loadHairShop";

    /// <summary>Raised with the hair to choose from. Who shows it belongs to a later area.</summary>
    public static Signal<List<HairInfo>> Received { get; } = new();

    public override void Execute()
    {
        if (PendingRequests.IsLate(this)) return;              // by now the player does something else
        Received.Raise([.. (hair ?? []).Select(static one => new HairInfo
        {
            ID = one.HairID, Name = one.sName, Filename = one.sFile, Gender = one.sGen, Bundle = Loadable(one.bundle),
        })]);
    }

    // Some servers tell an archive's version only at the sign-in, and without one there is no address to load it from.
    static AssetBundleData? Loadable(AssetBundleData? told) => told is not { version: 0 } ? told
        : SessionState.LoginData?.bundles?.Values.FirstOrDefault(known => known.Filename == told.Filename) ?? told;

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
