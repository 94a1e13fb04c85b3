using System.Runtime.InteropServices;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Skills;

namespace Everglow.Fight;

/// <summary>An attack with damage: its numbers are shown batch after batch, at each hit or when the spell is cast.</summary>
public sealed class CombatAnimationObject : AnimationObject
{
    readonly Entity caster;
    readonly SpellData? spData;
    List<BattleTextBouncer>? texts;
    /// <summary>Holds the caster's energy.</summary>
    DamageTicket? energy;
    Dictionary<Entity, Dictionary<string, AuraNotifyMeta>>? auraNames;
    bool isArmed, forced, disposed;
    /// <summary>Whether the next animation of the same skill instance shows the rest, unless this one hits once more before that.</summary>
    bool leavesRest;

    public CombatAnimationObject(Entity caster, int instanceID, string state, SpellData? spData, Skill.ActionType actionType,
        float speed = 1)
        : base(state, animationPriority.InterruptAll, false, speed)
    {
        this.caster = caster;
        this.instanceID = instanceID;
        this.spData = spData;
        this.actionType = actionType;
    }

    public Skill.ActionType actionType { get; }
    /// <summary>The target of the last number.</summary>
    public Entity? target { get; private set; }
    public bool hasSpell => spData != null;
    /// <summary>Whether the numbers wait for a projectile.</summary>
    public bool Flies => spData is ProjectileData or HomingData or MeteorData;

    public override bool bringsDamage => true;
    public override bool owesDamage => !disposed && (hasPendingTickets() || caster.hasDamageQueue(instanceID));
    public override bool isAuto => actionType == Skill.ActionType.Auto;

    public bool hasPendingTickets() => texts is { Count: > 0 };

    bool IsFollowed => caster.animation.OrNull()?.hasQueuedInstance(instanceID) == true;

    /// <summary>Takes the first batch of damage.</summary>
    public override void Activate()
    {
        caster.animation.OrNull()?.Cues.FireQueuedAura(instanceID);
        if (caster.hasDamageQueue(instanceID))
        {
            isArmed = true;
            aggregateTickets();
        }
        else if (spData is WrapperData)
        {
            isArmed = true;
            target = caster;
        }
    }

    public override void OnHit()
    {
        if (!isArmed || spData != null) return;
        if (leavesRest) aggregateTickets();
        showDamage();
    }

    public override void OnCast()
    {
        if (!isArmed || spData == null) return;
        if (leavesRest) aggregateTickets();
        showSpell();
    }

    public override void showAll()
    {
        if (disposed) return;
        forced = true;
        if (leavesRest) aggregateTickets();
        else ShowBatch();
    }

    void ShowBatch()
    {
        if (spData != null) showSpell();
        else showDamage();
    }

    /// <summary>Shows everything without any animation.</summary>
    public void ShowAtOnce()
    {
        Activate();
        showAll();
    }

    /// <summary>Shows damage for which the clip had no event.</summary>
    public override void flushIfHitEventMissed(string phase, bool isOver)
    {
        if (IsFollowed)
        {
            if (hasPendingTickets() && (isOver || !Flies)) ShowBatch();
            return;
        }
        if (!Flies && (hasPendingTickets() || caster.hasDamageQueue(instanceID)))
        {
            string attack = $"{caster.TargetString} instance {instanceID}";
            Log.Info($"[COMBAT] {animationState} ended ({phase}) without hit-event for {attack}, force-dispensing");
            showAll();
            NodeDamage.ForceDispense(caster, instanceID);
            caster.clearDamageQueue(instanceID);
        }
        if (isOver && hasSpell && hasPendingTickets()) showAll();
    }

    /// <summary>Turns the caster towards its target.</summary>
    public void FaceTarget()
    {
        if (Skill.IsFlexOrAbove(actionType) || caster.animation.OrNull() is not { } control) return;
        if (target?.eGO.OrNull() is { } it) control.walk.OrNull()?.LookAt(it.Transform.Position.X);
        control.emu.OrNull()?.TurnToTarget();
    }

    void GoOn()
    {
        texts = null;
        leavesRest = !forced && IsFollowed && caster.hasDamageQueue(instanceID);
        if (!leavesRest) aggregateTickets();
    }

    /// <summary>Makes the numbers of the next batch; without one it has ended.</summary>
    void aggregateTickets()
    {
        leavesRest = false;
        if (caster.getDamageQueue(instanceID) is not { } batch)
        {
            texts = null;
            Dispose();
            if (!caster.isPlayer) caster.animation.OrNull()?.AllowInterrupt();
            return;
        }
        auraNames = null;
        texts = [];
        foreach (var ticket in batch)
        {
            if (Entity.Nearby(ticket.targetString) is not { } hit)
            {
                Log.Error($"[DAMAGE] aggregateTickets: target {ticket.targetString} not found, skipping");
                continue;
            }
            target = hit;
            if (ticket.auraName is { } auras)
            {
                var own = CollectionsMarshal.GetValueRefOrAddDefault(auraNames ??= [], hit, out _) ??= [];
                foreach (var (name, meta) in auras) own[name] = meta;
            }
            if (ticket.casterRP != -1) energy = ticket;
            if (BattleTextBouncer.CreateDamage(caster, hit, ticket) is { } text) texts.Add(text);
            else BattleTextBouncer.SettleTicket(hit, ticket);
        }
        if (forced) showAll();
    }

    void showDamage()
    {
        if (target == null || texts is not { } batch)
        {
            Dispose();
            return;
        }
        Show(batch);
        GoOn();
        caster.animation.OrNull()?.Cues.Casts.ReleaseDone();
    }

    /// <summary>Shows only the batch that it holds.</summary>
    public override void LetGo()
    {
        if (disposed) return;
        disposed = true;
        var batch = texts;
        texts = null;
        if (batch != null) Show(batch);
        spData?.Cleanup();
    }

    void Show(List<BattleTextBouncer> batch)
    {
        ApplyResource();
        bool hasHealed = false, hasHit = false;
        foreach (var text in batch)
        {
            if (!text.IsAlive()) continue;
            if (text.damageAmount < 0 && !hasHealed)
            {
                hasHealed = true;
                Combat.Instance?.PlayHealSound(caster, target);
            }
            else if (text.damageAmount >= 0 && !hasHit)
            {
                hasHit = true;
                Combat.Instance?.PlayHitSound(caster, target, text.type);
            }
            text.Activate();
        }
        TellAuras();
    }

    void TellAuras()
    {
        if (auraNames != null)
            foreach (var (hit, auras) in auraNames) AuraNotifyMeta.Tell(auras, hit.TargetString, caster);
    }

    void showSpell()
    {
        if (target == null || spData == null)
        {
            Dispose();
            return;
        }
        ApplyResource();
        if (texts is { } batch)
        {
            texts = null;
            batch.RemoveAll(static text => !text.IsAlive());
            // Other targets get projectiles too, without numbers.
            if (batch.Count > 0) SpellData.Launch(spData, [.. batch.Select(static text => text.targetEntity!)], batch, auraNames);
            else SpellData.Launch(spData, [target], null, auraNames);
            GoOn();
        }
        else
        {
            SpellData.Launch(spData, [target], null, null);
            Dispose();
        }
        caster.animation.OrNull()?.Cues.Casts.ReleaseDone();
    }

    void ApplyResource()
    {
        if (energy != null) NodeDamage.TellEnergy(caster, energy);
        energy = null;
    }

    protected override void Dispose(bool disposing)
    {
        if (disposed) return;
        disposed = true;
        spData?.Cleanup();
        SettleUndispensed();
        caster.animation.OrNull()?.Cues.Casts.ReleaseDone();
    }

    /// <summary>Applies the damage that will not be shown.</summary>
    void SettleUndispensed()
    {
        var left = texts;
        texts = null;
        if (left != null)
        {
            ApplyResource();
            TellAuras();
        }
        for (int i = 0; i < left?.Count; i++)
        {
            var text = left[i];
            if (!text.IsAlive() || text.isPlaying) continue;
            BattleTextBouncer.SettleTicket(text.targetEntity, text.ticket);
            text.Object.Destroy();
        }
        caster.clearDamageQueue(instanceID);
    }
}
