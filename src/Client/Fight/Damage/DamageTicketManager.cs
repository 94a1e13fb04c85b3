using Everglow.Entities;

namespace Everglow.Fight;

/// <summary>Counts the hits on an entity that are still to be shown. It does not die before the last of them.</summary>
public static class DamageTicketManager
{
    public static void IncrementDisplayCounter(Entity? target)
    {
        if (target is { isPlayer: false } or { isMainPlayer: true }) target.damageTickets++;
    }

    public static bool CanEntityDie(Entity? entity) => entity is { hasDied: true, damageTickets: 0 };
    public static bool CanMonsterDie(Entity? entity) => entity is { isPlayer: false, damageTickets: 0 };
    public static bool CanMainPlayerDie(Entity? entity) => entity is { isMainPlayer: true, damageTickets: 0 };
}
