/*
 * Applies a look announced by the server to the player with that ID, and does nothing if he is not
 * found. Colours are set first, then hair where needed, and createAvatar is called last, when both
 * are in place.
 */
using Everglow.Assets;
using Everglow.Entities;

namespace Everglow.Looks;

public sealed class ResponseChangeColor : Response
{
    public int SkinColor;
    public int HairColor;
    public int EyeColor;
    public int BaseColor;
    public int TrimColor;
    public int AccessoryColor;
    public int hairID;
    public AssetBundleData? hairBundle;
    public int ID;

    public ResponseChangeColor() => Cmd = "changeColor";

    public override void Execute()
    {
        if (Entity.getPlayer(ID) is not { } player) return;
        // A player without customization gets a new one, which stays with him.
        var look = player.customization ??= new();
        look.AlterColors(new AvatarCustomization { SkinColor = SkinColor, HairColor = HairColor, EyeColor = EyeColor, BaseColor = BaseColor,
            TrimColor = TrimColor, AccessoryColor = AccessoryColor });
        // Whoever only changes colours keeps the hair, also if the server does not repeat its archive.
        if (hairBundle != null || hairID != look.HairID) look.SetHair(hairID, hairBundle?.Name, hairBundle);
        player.createAvatar();
    }
}
