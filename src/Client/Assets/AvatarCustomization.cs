/*
 * Holds a look as plain data with usable defaults: the colours and hair ID are preset, while
 * HairBundle and HairPrefab stay null until somebody assigns them.
 */
namespace Everglow.Assets;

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
}
