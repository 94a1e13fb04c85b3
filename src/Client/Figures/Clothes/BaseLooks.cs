using Everglow.Assets;
using Everglow.Entities;

namespace Everglow.Figures;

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
    /// <summary>What each class holds, by its name.</summary>
    public Dictionary<string, EquipItem?>? weapons;
    public List<HairInfo> hairs = [];
    public AssetBundleData? character_bundle;

    /// <summary>Asks for them; without an answer that makes sense the lists are empty.</summary>
    public static async Task<BaseLooks> Load()
    {
        var reply = await new WebCom { Answer = typeof(BaseLooks) }.Send(Main.WebApiURL + "Data/GetBaseClasses");
        var looks = reply.Read<BaseLooks>() ?? new();
        // What an answer lacks is read as none.
        (looks.items, looks.hairs) = ([.. (looks.items ?? []).Where(item => item?.Name != null)], [.. (looks.hairs ?? []).Where(hair => hair?.Name != null)]);
        return looks;
    }
}
