/*
 * Turns chat commands into requests to the server and switches the hitbox views.
 */
using Everglow.Entities;

namespace Everglow.Fight;

// Chat commands of combat.
static class FightCommands
{
    /// <summary>Kills the player's own character, or revives it.</summary>
    [ChatCommand("die", ForArchives = true)]
    static void HandleDie()
    {
        // Below 1 HP the character counts as dead, so the command asks for revival; from 1 HP up
        // it asks for the kill.
        if (Entity.mainPlayer is { } player)
            Tellum.Instance?.sendRequest(player.HP < 1 ? new RequestResPlayerTimed(player.ID) : new RequestKillTarget(player.TargetString));
    }

    [ChatCommand("kill")]
    static void HandleKill()
    {
        if (Entity.mainPlayer?.target is { } target) Tellum.Instance?.sendRequest(new RequestKillTarget(target.TargetString));
    }

    [ChatCommand("hitboxes", Access = Access.Developer, Refusal = "")]
    static void HandleHitboxes()
    {
        if (Combat.Instance is not { } driver) return;
        driver.showHitboxes = !driver.showHitboxes;
        // Switching off also sends a request to end the hate data; switching on sends nothing
        // here.
        if (!driver.showHitboxes) Tellum.Instance?.sendRequest(new RequestHate(false));
    }
}
