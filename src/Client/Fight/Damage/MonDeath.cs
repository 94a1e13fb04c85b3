/*
 * Handles the server's news of a death, which may arrive before the last hits have been shown.
 * Execute marks the entity as awaiting death and lets it die at once only if no ticket is open;
 * otherwise the popup that settles the last ticket does it.
 */
using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.Fight;

public sealed class MonDeath : Response
{
    public string? targetString;
    public int HP;
    public string? efbTargetString;

    public MonDeath() => Cmd = "entityDeath";

    public override void Execute()
    {
        if (NodeKeys.Find(targetString) is not { } fallen) return;
        fallen.AwaitDeath(HP);
        // Kept for the reward, whose popups and drops appear at this place.
        fallen.deathPosition = fallen.eGO.OrNull()?.Transform.WorldPosition;
        if (NodeKeys.Find(efbTargetString) is { } killer && WaitsInVain(fallen, killer))
        {
            string tickets = $"{fallen.TargetString} : {killer.TargetString} ? {fallen.damageTickets} : {killer.damageTickets}";
            Log.Info("[FORCED] Death : Combat Damage Desync - " + tickets);
            fallen.damageTickets = 0;
        }
        bool isOtherPlayer = fallen is { isPlayer: true, isMainPlayer: false };
        // Other players die at once, because their hits are not counted.
        if (isOtherPlayer || DamageTicketManager.CanMonsterDie(fallen) || DamageTicketManager.CanMainPlayerDie(fallen)) fallen.Die(HP);
    }

    /// <summary>Whether hits are still to be shown that no animation of the killer will show.</summary>
    static bool WaitsInVain(Entity fallen, Entity killer) =>
        (fallen.isMainPlayer || killer.isMainPlayer) && fallen.damageTickets > 0 && !WillStrike(killer);

    /// <summary>
    /// With damage queued, the killer must also be in combat; without it, any running animation is
    /// enough.
    /// </summary>
    static bool WillStrike(Entity killer)
    {
        if (killer.animation.OrNull() is not { } control) return false;
        return control.hasQueuedDamage() ? killer.currentState == Entity.State.Combat : control.currentAnimation != null;
    }
}
