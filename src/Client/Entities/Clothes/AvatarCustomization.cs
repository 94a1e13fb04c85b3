/*
 * Stores a character's look as six packed colour numbers plus the hair's id, name, bundle and
 * prefab. AlterColors and GetArmorColor convert to and from EntityArmorColor through Util, while
 * SetHair changes only the hair. The constructor that takes a list needs at least three colours
 * and leaves the other fields at their initial values.
 */
using Everglow.Assets;
using Newtonsoft.Json;

namespace Everglow.Entities;

/// <summary>A character's colours (0xRRGGBB) and hair.</summary>
public sealed class AvatarCustomization
{
    public int SkinColor = 0xFFCC99;
    public int EyeColor = 0x66FF00;
    public int HairColor = 0x0033CC;
    public int BaseColor = 0x660099;
    public int TrimColor = 0x66FF00;
    public int AccessoryColor = 0x0000FF;
    public int HairID = 52;
    public string? HairName = "Default";
    public AssetBundleData? HairBundle;
    public string? HairPrefab;

    /// <summary>
    /// Json.NET must use this constructor among the three; fields that the JSON leaves out then
    /// keep their initial values.
    /// </summary>
    [JsonConstructor] public AvatarCustomization() { }

    /// <summary>Hair, eyes and skin, in this order.</summary>
    public AvatarCustomization(IReadOnlyList<int> colors) => (HairColor, EyeColor, SkinColor) = (colors[0], colors[1], colors[2]);

    public AvatarCustomization(AvatarCustomization other)
    {
        AlterColors(other);
        (HairID, HairName, HairBundle, HairPrefab) = (other.HairID, other.HairName, other.HairBundle, other.HairPrefab);
    }

    /// <summary>
    /// Takes over the colours only; the hair style stays as it was.
    /// </summary>
    public void AlterColors(EntityArmorColor c)
    {
        (SkinColor, EyeColor, HairColor) = (Util.ColorToInt(c.Skin), Util.ColorToInt(c.Eyes), Util.ColorToInt(c.Hair));
        (BaseColor, TrimColor, AccessoryColor) = (Util.ColorToInt(c.Base), Util.ColorToInt(c.Trim), Util.ColorToInt(c.Accessory));
    }

    public void AlterColors(AvatarCustomization c) =>
        (SkinColor, EyeColor, HairColor, BaseColor, TrimColor, AccessoryColor) = (c.SkinColor, c.EyeColor, c.HairColor, c.BaseColor,
            c.TrimColor, c.AccessoryColor);

    /// <summary>
    /// The record expects skin, hair, eyes, unlike the hair, eyes, skin order of the list
    /// constructor.
    /// </summary>
    public EntityArmorColor GetArmorColor() => new(Util.IntToColor(SkinColor), Util.IntToColor(HairColor), Util.IntToColor(EyeColor),
        Util.IntToColor(BaseColor), Util.IntToColor(TrimColor), Util.IntToColor(AccessoryColor));

    /// <summary>
    /// The prefab name is fixed here, whatever bundle is given.
    /// </summary>
    public void SetHair(int id, string? name, AssetBundleData? bundle) =>
        (HairID, HairName, HairBundle, HairPrefab) = (id, name, bundle, "ArmorSlots");
}
