/*
 * Applies a stun or root state from a message to the entity that its target string names, and does
 * nothing when no such entity is nearby. Normal, like any value without its own case, ends a stun
 * but leaves a root in place, as Recover does not touch isRooted.
 */
using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.Fight;

public sealed class StatusEffect : Response
{
    public string? targetString;
    public StatusEffects status;

    public StatusEffect() => Cmd = "statusEffect";

    public override void Execute()
    {
        if (Entity.Nearby(targetString) is not { } hit) return;
        switch (status)
        {
            case StatusEffects.Stun:
                hit.isStunned = true;
                if (hit.isMainPlayer) Combat.Instance?.CancelActiveHold(-1, false);
                else if (hit is Monster) hit.animation.OrNull()?.ForceCancelCurrentAnimation();
                break;
            case StatusEffects.Root: hit.isRooted = true; break;
            case StatusEffects.Unroot: hit.isRooted = false; break;
            default: Recover(hit); break;
        }
        if (hit.IsHeld) hit.StopWalking();
    }

    /// <summary>After a stun the player goes on fighting.</summary>
    static void Recover(Entity hit)
    {
        hit.isStunned = false;
        if (hit.isMainPlayer) hit.SoftResetCombatStates();
        // Outside the current frame only the states are reset; the animation and auto fire are
        // left alone.
        if (!hit.inSameFrame()) return;
        hit.animation.OrNull()?.ForceCancelCurrentAnimation();
        if (hit.isMainPlayer) Combat.Instance?.TryAutoFire();
    }
}
