using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;
using Everglow.Fight;
using Everglow.Skills;
using Everglow.World;

namespace Everglow.Entities;

// Whom it fights, and how it falls.
public abstract partial class Entity
{
    const float FadeTime = 0.3f, DeathFadeAfter = 3, LongestOwedDeath = 4;

    Dictionary<SpriteRenderer, float>? originalAlphas;
    Dictionary<CanvasGroup, float>? originalCanvasAlphas;
    int falls;

    /// <summary>Skills that it can't use, but for those named from 1 in the exception.</summary>
    public bool isSkillBlocked;
    public string? slotException;
    /// <summary>The server has reported its death, and the blows that led to it are still to be seen.</summary>
    public bool hasDied;
    public int deathHP = -1;
    public Vector3? deathPosition;
    /// <summary>It fades away already.</summary>
    public bool killEvent;

    /// <summary>Raised when somebody begins to fall.</summary>
    public static Signal<Entity> DeathStarted { get; } = new();

    public bool isInCombat => currentState == State.Combat || animation.OrNull()?.hasQueuedDamage() == true;
    public bool isCharging => animation.OrNull() is { } control && (control.walk is { isCharging: true } || control.emu is { isCharging: true });

    /// <summary>Takes away what skills have tied it with.</summary>
    public void SoftResetCombatStates()
    {
        animation.OrNull()?.ClearSkillLock(null);
        if (isMainPlayer && Combat.Instance is { } driver)
        {
            driver.ExecutionState.ClearAll();
            driver.ClearPendingCastHold(-1);
        }
        (isSkillBlocked, isDirectionBlocked, isMovementBlocked, slotException) = (false, false, false, null);
    }

    /// <summary>Forgets also what the server still owes to skills. The time for a second step goes on elsewhere.</summary>
    public void ResetCombatStates()
    {
        SoftResetCombatStates();
        if (!isMainPlayer || Combat.Instance is not { } driver) return;
        driver.slotsAwaitingPing.Clear();
        driver.ClearIndexResetRingClears();
    }

    /// <summary>The class has other skills now: nothing of the old ones goes on.</summary>
    public void FullSkillReset()
    {
        if (isMainPlayer && Combat.Instance is { } driver)
        {
            driver.ExecutionState.ClearQueuedSkill();
            driver.EndHeldSkills();
        }
        animation.OrNull()?.DropQueuedNodeState();
        SoftResetCombatStates();
        if (isMainPlayer) UISkillSlots.RenewSkills(true);
    }

    /// <summary>Its figure goes: blows that will not be seen any more count at once and hold nobody up, and the player looks for somebody else.</summary>
    void LeaveFight()
    {
        if (!isMainPlayer) mainPlayer?.targetDead(this);
        if (animation.OrNull() is { } control) control.DropQueuedNodeState();
        clearDamageQueues();
        NodeAuraVFX.ClearForEntity(this);
    }

    /// <summary>Targets somebody and shows it.</summary>
    public void setTarget(Entity? t)
    {
        if (t == null || !t.getGameObject().IsAlive() || t == target || isMainPlayer && t.isMainPlayer) return;
        target = t;
        if (isMainPlayer && target == t) t.changeTarget();
    }

    void changeTarget() => eGO.OrNull()?.Get<Targetable>()?.newTarget();

    /// <summary>Lets go of somebody who has fallen, or of its target.</summary>
    public void targetDead(Entity? dead)
    {
        if (isMainPlayer) AbortChargeOnTargetDeath(dead);
        if (dead != null && dead == target) target = null;
    }

    public void targetDead() => targetDead(target);

    void AbortChargeOnTargetDeath(Entity? dead)
    {
        if (dead == null || Combat.Instance is not { ExecutionState: { ChargingSlot: not null, ChargePacket: { Count: >= 2 } packet } skills } driver || packet[^1] != dead.TargetString) return;
        moveUpdater?.CancelCharge(false);
        if (skills.QueuedTargetString == dead.TargetString) skills.ClearQueuedSkill();
        else driver.TryExecuteQueuedSkill();
    }

    /// <summary>Runs up to its target, so that a skill reaches it.</summary>
    /// <returns>Whether it does.</returns>
    public bool Charge(int? slot = null, float hRange = 0, float vRange = 0, bool holdAtRange = false)
    {
        if (isMainPlayer && !MayCharge(slot)) return false;
        Log.Debug($"[COMBAT] {TargetString} charging {target?.TargetString ?? "none"} w/ {slot ?? -1}");
        if (animation.OrNull() is not { } control) return true;
        if (control.walk.IsAlive())
        {
            if (target != null) control.walk.chargeTarget(target);
        }
        else control.emu.OrNull()?.chargeTarget(hRange, vRange, holdAtRange, !isInCombat);
        return true;
    }

    bool MayCharge(int? slot)
    {
        if (isMovementBlocked || isSkillBlocked || isRooted || Combat.Instance is not { } driver) return false;
        if (target is not { currentState: not State.Dead } prey || prey is Monster { isHostile: false } || !driver.isTargetInCamera(null)) return false;
        if (slot is not { } number) return true;
        var skills = driver.ExecutionState;
        if (skills.ChargingSlot is { } running)
        {
            if (running != number) return false;
            if (skills.ChargePacket.Count > 0) moveUpdater?.FinalizeRangePacket(number, false);
        }
        skills.StartCharge(number);
        Tellum.Instance?.sendRequest(new RequestStartCharge(number, prey.TargetString));
        return true;
    }

    /// <summary>A blow has been seen: health goes down by it, and never up.</summary>
    internal void damageReceived(int damage, int left)
    {
        if (damage <= 0 || HP >= left) HP = left;
    }

    /// <summary>Lets it fall as soon as the blows that led to it have been seen; after some seconds in any case.</summary>
    public void AwaitDeath(int hp)
    {
        if (currentState == State.Dead) return;
        (hasDied, deathHP) = (true, hp);
        int fall = ++falls;
        Game.mainTimer?.addTimerEvent(LongestOwedDeath, () =>
        {
            if (fall != falls || !hasDied || currentState == State.Dead) return;
            damageTickets = 0;
            Die(deathHP);
        });
    }

    /// <summary>Falls now.</summary>
    /// <param name="hp">The health that is left; -1 for what it has.</param>
    public void Die(int hp)
    {
        if (currentState == State.Dead) return;
        RemoveMonTransform(true);
        CombatMovement.Forget(this);
        DeathStarted.Raise(this);
        Log.Debug($"[{TargetString}] Died w/ state {animation.OrNull()?.currentAnimation?.animationState ?? "none"} & hasQueue {animation.OrNull()?.hasQueuedDamage()}");
        if (hp != -1) HP = hp;
        currentState = State.Dead;
        (isStunned, isRooted, hasDied) = (false, false, false);
        if (animation.OrNull() is { } control)
        {
            control.cleanupFlash();
            control.ClearPersistentIdleParticles();
        }
        NodeAuraVFX.ClearForEntity(this);
        ClearAuraOpacity();
        ClearAuras();
        StopWalking();
        mainPlayer?.targetDead(this);
        int fall = ++falls;
        if (isMainPlayer)
        {
            Combat.Instance?.EndHeldSkills();
            SoftResetCombatStates();
            showRespawnUI();
        }
        else if (!eGO.IsAlive()) return;
        (this as Monster)?.OnFallen();
        Game.mainTimer?.addTimerEvent(DeathFadeAfter, () =>
        {
            if (fall == falls) deathFade();
        });
    }

    /// <summary>Opens the fallen player's way back, unless it is open.</summary>
    public static void showRespawnUI()
    {
        if (Landmarks.HudArea is { } area && area.Find("UIRespawn(Clone)") == null) Templates.Make("UI/UIRespawn", area.Transform);
    }

    /// <summary>Who has lain there long enough goes.</summary>
    public void deathFade()
    {
        if (currentState != State.Dead) return;
        if (this is not Monster monster)
        {
            targetDead();
            Killed.Raise(this);
            return;
        }
        if (!inSameFrame())
        {
            if (monster.monMapID < 0) monster.Vanish();
            return;
        }
        if (killEvent) return;
        killEvent = true;
        if (eGO.IsAlive() && Game.Instance is { } game) game.Run(FadeOut(monster));
        else Killed.Raise(this);
    }

    IEnumerator<Wait> FadeOut(Monster monster)
    {
        for (float elapsed = 0; elapsed < FadeTime; elapsed += Host.Current.Clock.Delta)
        {
            if (!eGO.IsAlive()) yield break;
            if (currentState != State.Dead)
            {
                resetAlpha();
                yield break;
            }
            setAlpha(1 - elapsed / FadeTime, true);
            yield return Wait.NextFrame;
        }
        if (currentState == State.Dead)
        {
            setAlpha(0, false);
            setActive(false);
            targetDead();
            Killed.Raise(this);
            if (monster.monMapID < 0)
            {
                monster.Vanish();
                yield break;
            }
        }
        resetAlpha();
    }

    /// <summary>Makes all of it see-through.</summary>
    /// <param name="alpha">How much is left.</param>
    /// <param name="mult">Of what each part had, else of each part.</param>
    public void setAlpha(float alpha, bool mult)
    {
        if (!eGO.IsAlive() || !inSameFrame()) return;
        var sprites = new List<SpriteRenderer>();
        var groups = new List<CanvasGroup>();
        eGO.GetAllBelow(sprites, true);
        eGO.GetAllBelow(groups, true);
        originalAlphas ??= [];
        originalCanvasAlphas ??= [];
        PruneDeadKeys(originalAlphas);
        PruneDeadKeys(originalCanvasAlphas);
        foreach (var sprite in sprites)
        {
            originalAlphas.TryAdd(sprite, sprite.Color.A);
            sprite.Color = sprite.Color with { A = mult ? originalAlphas[sprite] * alpha : alpha };
        }
        foreach (var group in groups)
        {
            originalCanvasAlphas.TryAdd(group, group.Alpha);
            group.Alpha = mult ? originalCanvasAlphas[group] * alpha : alpha;
        }
    }

    /// <summary>Shows it as it was before it faded.</summary>
    public void resetAlpha()
    {
        if (!eGO.IsAlive() || !inSameFrame()) return;
        foreach (var (sprite, alpha) in originalAlphas ?? [])
            if (sprite.IsAlive()) sprite.Color = sprite.Color with { A = alpha };
        foreach (var (group, alpha) in originalCanvasAlphas ?? [])
            if (group.IsAlive()) group.Alpha = alpha;
        (originalAlphas, originalCanvasAlphas) = (null, null);
    }

    static void PruneDeadKeys<T>(Dictionary<T, float> all) where T : Lifetime
    {
        foreach (var key in all.Keys)
            if (key.IsDead) all.Remove(key);
    }

    /// <summary>The player leaves the cell: nothing that happened there waits any longer.</summary>
    public void onLeavingFrame()
    {
        CombatMovement.Forget(this);
        if (!isMainPlayer)
        {
            RemoveMonTransform(true, false);
            RaiseLeaving();
            return;
        }
        damageTickets = 0;
        if (animation.OrNull() is { } control)
        {
            control.flushPendingState();
            control.ClearPersistentIdleParticles();
        }
        else clearDamageQueues();
        Combat.Instance?.EndHeldSkills();
        if (hasDied) Die(deathHP);
    }
}
