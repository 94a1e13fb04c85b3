/*
 * Carries the outcome of a gender swap as genderSwap, with the user's gender, hair and coins.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseGenderSwap : Response
{
    public bool success;
    public int uid;
    public string? gender;
    public int HairID;
    public string? strHairName;
    public int coins;

    public ResponseGenderSwap() => Cmd = "genderSwap";
}
