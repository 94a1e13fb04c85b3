/*
 * Moves one banked item to the inventory by its ID, with a sound only if bankToInv succeeds.
 */
using Everglow.Audio;
using Everglow.Entities;

namespace Everglow.Items;

public sealed class ResponseBankToInv : Response
{
    public int bankID;

    public ResponseBankToInv() => Cmd = "BankToInv";

    public override void Execute()
    {
        if (Entity.myPlayerData.playerInventory.bankToInv(bankID)) AudioManager.Play("SFX_Bank_Move");
    }
}
