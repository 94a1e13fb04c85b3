/*
 * Takes over the dust total that the server names, on success and refusal alike, then plays a
 * sound or closes the preview of that gem, and shows the message only if there is one.
 */
using Everglow.Audio;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

public sealed class ResponseDust : Response
{
    public bool bSuccess;
    public int Gained;
    public int Total;
    public int CharPatternID;
    public string? message;

    public ResponseDust() => Cmd = "dust";

    public override void Execute()
    {
        Entity.myPlayerData.Info?.SetDust(Total);
        if (bSuccess) AudioManager.Play("SFX_Loot_Dust");
        else PatternPreview.Instance?.CloseIfShowing(CharPatternID);
        if (string.IsNullOrEmpty(message)) return;
        if (bSuccess) UINotify.Show(message, 3);
        else UINotify.ShowError(message, 3);
    }
}
