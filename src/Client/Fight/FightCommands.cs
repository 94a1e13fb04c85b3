using Everglow.Entities;

namespace Everglow.Fight;

// What the chat's commands do in a fight.
static class FightCommands
{
    /// <summary>Ends the player's own life, or brings it back.</summary>
    [ChatCommand("die")]
    static void HandleDie()
    {
        if (Entity.mainPlayer is { } player)
            Tellum.Instance?.sendRequest(player.HP < 1 ? new RequestResPlayerTimed(player.ID) : new RequestKillTarget(player.TargetString));
    }

    [ChatCommand("kill")]
    static void HandleKill()
    {
        if (Entity.mainPlayer?.target is { } target) Tellum.Instance?.sendRequest(new RequestKillTarget(target.TargetString));
    }

    [ChatCommand("hitboxes", Access = 100, Refusal = "")]
    static void HandleHitboxes()
    {
        if (Combat.Instance is not { } driver) return;
        driver.showHitboxes = !driver.showHitboxes;
        if (!driver.showHitboxes) Tellum.Instance?.sendRequest(new RequestHate(false));
    }
}
