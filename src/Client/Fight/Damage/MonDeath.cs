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
        fallen.deathPosition = fallen.eGO.OrNull()?.Transform.WorldPosition;
        if (NodeKeys.Find(efbTargetString) is { } killer && (fallen.isMainPlayer || killer.isMainPlayer) && fallen.damageTickets > 0 && !WillStrike(killer))
        {
            Log.Info($"[FORCED] Death : Combat Damage Desync - {fallen.TargetString} : {killer.TargetString} ? {fallen.damageTickets} : {killer.damageTickets}");
            fallen.damageTickets = 0;
            fallen.Die(HP);
        }
        else if (fallen is { isPlayer: true, isMainPlayer: false } || DamageTicketManager.CanMonsterDie(fallen) || DamageTicketManager.CanMainPlayerDie(fallen)) fallen.Die(HP);
    }

    /// <summary>Whether the hit that has killed is still to be shown.</summary>
    static bool WillStrike(Entity killer) => killer.animation.OrNull() is { } control && (control.hasQueuedDamage() ? killer.currentState == Entity.State.Combat : control.currentAnimation != null);
}
