/*
 * Links an entity to the combat driver, its animation control and its cues. FightOfEntity adds the
 * charge and the skill reset to Entity, while Fighter responds to events such as a new state, a
 * death or leaving the frame. For the main player, Charge first goes through MayCharge, which
 * checks the conditions, records the charge and tells the server; only then does the movement
 * start. Combat.Instance holds the main player's state, so handlers that also run for other
 * entities test isMainPlayer before they change it.
 */
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Skills;

namespace Everglow.Fight;

/// <summary>Combat of entities.</summary>
public static class FightOfEntity
{
    extension(Entity it)
    {
        public bool isInCombat => it.currentState == Entity.State.Combat || it.animation.OrNull()?.hasQueuedDamage() == true;

        /// <summary>The class has other skills now: ends everything that the old ones began.</summary>
        public void FullSkillReset()
        {
            if (it.isMainPlayer && Combat.Instance is { } driver)
            {
                driver.ExecutionState.ClearQueuedSkill();
                driver.EndHeldSkills();
            }
            if (it.animation.OrNull() is { } control) CueSheet.DropQueuedNodeState(control);
            it.SoftResetCombatStates();
            if (it.isMainPlayer) UISkillSlots.RenewSkills(true);
        }

        /// <summary>Charges at its target, so that a skill reaches it.</summary>
        /// <returns>Whether it charges.</returns>
        public bool Charge(int? slot = null, float hRange = 0, float vRange = 0, bool holdAtRange = false)
        {
            // Other entities skip these checks, and no request is sent for them.
            if (it.isMainPlayer && !MayCharge(it, slot)) return false;
            Log.Debug($"[COMBAT] {it.TargetString} charging {it.target?.TargetString ?? "none"} w/ {slot ?? -1}");
            // Without an animation control nothing moves, but the charge has been accepted, so the
            // result is still true.
            if (it.animation.OrNull() is not { } control) return true;
            // A living walk takes only the target; the ranges and holdAtRange have an effect only
            // through emu.
            if (control.walk.IsAlive())
            {
                if (it.target != null) control.walk.chargeTarget(it.target);
            }
            else control.emu.OrNull()?.chargeTarget(hRange, vRange, holdAtRange, !it.isInCombat);
            return true;
        }
    }

    static bool MayCharge(Entity player, int? slot)
    {
        if (player.isMovementBlocked || player.isSkillBlocked || player.isRooted || Combat.Instance is not { } driver) return false;
        // The hostility test concerns monsters alone; a living target of another kind passes it.
        if (player.target is not { currentState: not Entity.State.Dead } target || target is Monster { isHostile: false }
            || !driver.isTargetInCamera(null)) return false;
        // A charge without a slot belongs to no skill, so no charge state is begun and no request
        // is sent.
        if (slot is not { } number) return true;
        var skills = driver.ExecutionState;
        if (skills.ChargingSlot is { } running)
        {
            // A running charge for another slot is not replaced. One for the same slot starts
            // again, after its pending range packet has been finalised.
            if (running != number) return false;
            if (skills.ChargePacket.Count > 0) player.moveUpdater?.FinalizeRangePacket(number, false);
        }
        skills.StartCharge(number);
        Tellum.Instance?.sendRequest(new RequestStartCharge(number, target.TargetString));
        return true;
    }
}

/// <summary>What the fight does when something happens to an entity.</summary>
sealed class Fighter(Entity it) : IFighter
{
    /// <summary>Attacks with the first skill; holding the button down holds the skill too.</summary>
    public void Attack(bool holds)
    {
        if (it.target is not { isHostile: true } || Entity.myPlayerData.ClassData.getSkill(0) is not { } skill) return;
        // Marks the key as held before the charge begins, so that the skill already counts as held
        // when it is reached.
        if (holds && skill.Action == Skill.ActionType.Flex) Input.InputManager.SetKeyDownMap(skill.Slot, true);
        // A tap, or any Auto skill, charges with the skill's own ranges; holding the button for
        // another type charges with ranges of 0.
        if (!holds || skill.Action == Skill.ActionType.Auto)
            it.Charge(skill.Slot, skill.AutoHRange, skill.AutoVRange, skill.AutoHoldAtRange);
        else it.Charge(skill.Slot);
    }

    public void TakeState(Entity.State before)
    {
        if (it.currentState == Entity.State.Combat) it.Figure.Shape.RemoveMonTransform(true);
        if (!it.isMainPlayer) return;
        // Runs on each call in Combat, even if the state was Combat before, whereas the branch
        // below needs a real change of state.
        if (it.currentState == Entity.State.Combat) Combat.Instance?.startAutoTimer();
        else if (it.currentState != before)
        {
            Combat.Instance?.stopAutoTimer();
            it.SoftResetCombatStates();
        }
    }

    public void ClearQueuedSkill() => Combat.Instance?.ExecutionState.ClearQueuedSkill();

    /// <summary>Ends the charge at a target that has died.</summary>
    public void AbortChargeOnTargetDeath(Entity? dead)
    {
        if (dead == null || Combat.Instance is not { ExecutionState: var skills } driver) return;
        // The last entry of the packet names the charge's target, so a charge at somebody else
        // goes on when this one dies. A packet with fewer than two entries is not judged.
        if (skills is not { ChargingSlot: not null, ChargePacket: { Count: >= 2 } packet } || packet[^1] != dead.TargetString) return;
        it.moveUpdater?.CancelCharge(false);
        // A queued skill for the dead target is dropped; one for another target is tried now that
        // the charge no longer holds it up.
        if (skills.QueuedTargetString == dead.TargetString) skills.ClearQueuedSkill();
        else driver.TryExecuteQueuedSkill();
    }

    public void Release(bool wholly)
    {
        // The skill lock is cleared for any entity, while the rest concerns only the main player's
        // driver.
        CueSheet.Find(it.animation.OrNull())?.ClearSkillLock(null);
        if (!it.isMainPlayer || Combat.Instance is not { } driver) return;
        driver.ExecutionState.ClearAll();
        driver.ClearPendingCastHold(-1);
        // Without wholly, slotsAwaitingPing and the index reset ring clears are kept.
        if (!wholly) return;
        driver.slotsAwaitingPing.Clear();
        driver.ClearIndexResetRingClears();
    }

    public void Lower()
    {
        it.StopWalking();
        it.animation.OrNull()?.flushPendingState();
        Combat.Instance?.stopAutoTimer();
        Combat.Instance?.EndHeldSkills();
    }

    public void Fall()
    {
        it.animation.OrNull()?.cleanupFlash();
        CueSheet.Find(it.animation.OrNull())?.Rest.ClearPersistentIdleParticles();
        if (it.isMainPlayer) Combat.Instance?.EndHeldSkills();
    }

    public void LeaveFrame()
    {
        CombatMovement.Forget(it);
        if (!it.isMainPlayer)
        {
            it.Figure.Shape.RemoveMonTransform(true, false);
            return;
        }
        // Pending state is flushed through the animation control; without one, the damage queues
        // are simply cleared.
        if (it.animation.OrNull() is { } control)
        {
            control.flushPendingState();
            CueSheet.Find(control)?.Rest.ClearPersistentIdleParticles();
        }
        else it.clearDamageQueues();
        Combat.Instance?.EndHeldSkills();
    }

    public void Vanish()
    {
        // Drops the queued state, where Lower and LeaveFrame flush it, because nothing of a
        // vanished entity is to be played out.
        if (it.animation.OrNull() is { } control) CueSheet.DropQueuedNodeState(control);
        it.clearDamageQueues();
        EndAuras();
    }

    public void EndAuras() => NodeAuraVFX.ClearForEntity(it);

    /// <summary>Drops the damage of a monster's last life.</summary>
    public void Revive()
    {
        if (it is Monster && it.animation.OrNull() is { } control) CueSheet.clearDamageQueue(control);
    }

    public void ShowHits()
    {
        if (Entity.mainPlayer is not { } player) return;
        // Looks through the player's damage runs, not this entity's, and dispenses each run that
        // has this entity among its targets.
        foreach (int run in player.GetDamageQueueInstanceIDs())
            if (player.damageQueueHasTarget(run, it.TargetString)) NodeDamage.ForceDispense(player, run);
    }
}
