/*
 * Carries colour numbers, a hair id with its asset bundle and an ID as changeColor; numbers that
 * are not sent read as 0.
 */
namespace Everglow.Core.Comm.Messages;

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
}
