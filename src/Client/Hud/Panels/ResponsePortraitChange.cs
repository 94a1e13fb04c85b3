/*
 * Stores the portrait frame a player has chosen and hands it to the HUD panels showing that
 * player. An unknown uid is ignored.
 */
using Everglow.Entities;

namespace Everglow.Hud;

public sealed class ResponsePortraitChange : Response
{
    public int uid;
    public int portraitPref;

    public ResponsePortraitChange() => Cmd = "portraitChange";

    public override void Execute()
    {
        if (Entity.getPlayer(uid) is not { } player) return;
        player.portraitFrame = (PortraitFrameId)portraitPref;
        // Both panels can match, when the player targets himself.
        foreach (var panel in HUDCanvas.instance is { } hud ? (UIPlayerPanel[])[hud.playerInfoPanel, hud.targetInfoPanel] : [])
            if (panel.target == player) panel.SetPortraitFrame(player.portraitFrame);
    }
}
