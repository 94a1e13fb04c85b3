/*
 * Sets the gender of the player with this uid and then calls createAvatar; a failed swap or an
 * unknown player changes nothing.
 */
using Everglow.Entities;

namespace Everglow.Looks;

public sealed class ResponseGenderSwap : Response
{
    public bool success;
    public int uid;
    public string? gender;
    public int HairID;
    public string? strHairName;
    public int coins;

    public ResponseGenderSwap() => Cmd = "genderSwap";

    public override void Execute()
    {
        if (!success || Entity.getPlayer(uid) is not { } player) return;
        player.SetGender(gender);
        player.createAvatar();
    }
}
