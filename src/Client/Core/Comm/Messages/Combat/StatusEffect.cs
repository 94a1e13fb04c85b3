/*
 * Sets or clears the stun and root flags of the entity that the message names.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class StatusEffect : Response
{
    public string? targetString;
    public StatusEffects status;

    public StatusEffect() => Cmd = "statusEffect";

    public override void Execute()
    {
        if (Area.currentArea?.GetEntityByTargetString(targetString) is not { } hit) return;
        switch (status)
        {
            case StatusEffects.Stun: hit.isStunned = true; break;
            case StatusEffects.Root: hit.isRooted = true; break;
            case StatusEffects.Unroot: hit.isRooted = false; break;
            // Any status but the three above ends the stun and leaves the root alone.
            default: hit.isStunned = false; break;
        }
        // Tested after the switch, so that it sees the flags as this message leaves them.
        if (hit.IsHeld) hit.StopWalking();
    }
}
