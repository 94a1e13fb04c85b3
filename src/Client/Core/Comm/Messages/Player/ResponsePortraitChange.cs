/*
 * Sets a player's portrait frame from the number received; a uid that matches no player changes
 * nothing.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponsePortraitChange : Response
{
    public int uid;
    public int portraitPref;

    public ResponsePortraitChange() => Cmd = "portraitChange";

    public override void Execute()
    {
        if (Entity.getPlayer(uid) is { } player) player.portraitFrame = (PortraitFrameId)portraitPref;
    }
}
