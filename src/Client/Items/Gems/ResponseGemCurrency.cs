/*
 * Overwrites the player's dust and gold with the server's totals, even on a refusal, and shows an
 * error only when a refusal carries text.
 */
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

public sealed class ResponseGemCurrency : Response
{
    public bool bSuccess;
    public string? message;
    public int Dust;
    public int Gold;

    public ResponseGemCurrency() => Cmd = "gemCurrency";

    public override void Execute()
    {
        Entity.myPlayerData.Info?.SetDust(Dust);
        Entity.myPlayerData.Info?.SetGold(Gold);
        if (!bSuccess && !string.IsNullOrEmpty(message)) UINotify.ShowError(message, 1);
    }
}
