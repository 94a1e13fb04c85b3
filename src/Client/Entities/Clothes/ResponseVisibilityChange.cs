/*
 * Applies a "visChange" message by setting a player's helm and cloak flags before calling
 * createAvatar; an unknown uid changes nothing.
 */
namespace Everglow.Entities;

public sealed class ResponseVisibilityChange : Response
{
    public bool showHelm;
    public bool showCloak;
    public int uid;

    public ResponseVisibilityChange() => Cmd = "visChange";

    public override void Execute()
    {
        if (Entity.getPlayer(uid) is not { } player) return;
        (player.showHelm, player.showCloak) = (showHelm, showCloak);
        player.createAvatar();
    }
}
