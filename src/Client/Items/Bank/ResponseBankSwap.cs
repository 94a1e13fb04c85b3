/*
 * Swaps an inventory item with a banked one by their IDs, and plays a sound only if BankSwap
 * succeeds.
 */
using Everglow.Audio;
using Everglow.Entities;

namespace Everglow.Items;

public sealed class ResponseBankSwap : Response
{
    public int invID;
    public int bankID;

    public ResponseBankSwap() => Cmd = "BankSwap";

    public override void Execute()
    {
        if (Entity.myPlayerData.playerInventory.BankSwap(invID, bankID)) AudioManager.Play("SFX_Bank_Swap");
    }
}
