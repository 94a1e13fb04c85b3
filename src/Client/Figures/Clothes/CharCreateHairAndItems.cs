using Everglow.Assets;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>What a new hero can wear, as the web API lists it: an outfit for each class, hair, and the figure under it.</summary>
public sealed class CharCreateHairAndItems
{
    public List<Item> items = [];
    /// <summary>What the classes are called in the game, if not by the names of their outfits.</summary>
    public Dictionary<string, string?>? titles;
    /// <summary>The weapon of each class, by the class's name.</summary>
    public Dictionary<string, EquipItem?>? weapons;
    public List<HairInfo> hairs = [];
    public AssetBundleData? character_bundle;

    /// <summary>Requests them; without a valid answer the lists are empty.</summary>
    public static async Task<CharCreateHairAndItems> Load()
    {
        var reply = await new WebCom { Answer = typeof(CharCreateHairAndItems) }.Send(Main.WebApiURL + "Data/GetBaseClasses");
        var looks = reply.Read<CharCreateHairAndItems>() ?? new();
        // Entries without a name are left out.
        looks.items = [.. (looks.items ?? []).Where(item => item?.Name != null)];
        looks.hairs = [.. (looks.hairs ?? []).Where(hair => hair?.Name != null)];
        return looks;
    }
}

public sealed class HairInfo
{
    public int ID;
    public string? Name;
    public string? Filename;
    public string? Gender;
    public AssetBundleData? Bundle;
}
