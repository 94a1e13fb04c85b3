/*
 * Moves one inventory item to the bank by its ID, with a sound only if InvToBank succeeds.
 */
using Everglow.Audio;
using Everglow.Entities;

namespace Everglow.Items;

public sealed class ResponseInvToBank : Response
{
    public int invID;

    public ResponseInvToBank() => Cmd = "InvToBank";

    public override void Execute()
    {
        if (Entity.myPlayerData.playerInventory.InvToBank(invID)) AudioManager.Play("SFX_Bank_Move");
    }
}
