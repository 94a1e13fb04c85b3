using System.Runtime.InteropServices;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.World;

namespace Everglow.Fight;

/// <summary>Texts about auras that come and go, shown over the entity one after the other.</summary>
static class AuraNews
{
    const float AURA_TEXT_INTERVAL = 0.18f;
    const int AURA_TEXT_QUEUE_CAP = 8;

    sealed class AuraTexts
    {
        public readonly Queue<(string msg, BattleTextBouncer.AuraType type)> Waiting = new();
        public float Next;
    }

    [PerVisit] static readonly Dictionary<Entity, AuraTexts> _auraTextQueue = [];

    static bool IsQuiet => Game.Instance is not { canInteractWithMap: true } || Game.IsTalking;

    /// <summary>An aura was added or removed, or was resisted.</summary>
    /// <param name="caster">The entity whose skill has applied it, if this client knows.</param>
    /// <param name="hide">Whether the player gets no text.</param>
    /// <param name="told">When the server told it.</param>
    public static void Tell(ResponseAuraChange evt, Entity? caster, bool hide, long told)
    {
        if (NodeKeys.Find(evt.Target) is not { } target || !target.inSameFrame() || evt.nam is not { } name) return;
        switch (evt.auraCmd)
        {
            case auraAction.Add:
                if (!target.HasEnded(name, told)) Add(target, name, caster, hide);
                break;
            case auraAction.Immune:
                if (!IsQuiet && !IsOtherPlayer(target)) EnqueueText(target, "IMMUNE", BattleTextBouncer.AuraType.Aura);
                break;
            default: Remove(target, name, evt.casterTS, hide); break;
        }
    }

    static bool IsOtherPlayer(Entity target) => target is { isPlayer: true, isMainPlayer: false } && !DevCloneLive.Owns(target);

    static void Add(Entity target, string aura, Entity? caster, bool hide)
    {
        if (IsOtherPlayer(target) && caster is not { isMainPlayer: true }) return;
        NodeAuraVFX.HandleVFX(target, aura, false);
        target.auras.TryAdd(aura, hide);
        if (IsQuiet) return;
        var landing = CueSheet.Find(caster?.animation.OrNull())?.queuedImpactAura.GetValueOrDefault(aura);
        if (landing != null) Combat.Instance?.CreateBoom(caster, landing.impact, target, false, "Origin", false);
        if (!hide) EnqueueText(target, "+" + aura, BattleTextBouncer.AuraType.Buff);
    }

    static void Remove(Entity target, string aura, string? from, bool hide)
    {
        target.EndAura(aura);
        target.RemoveAuraOpacity(aura);
        target.AuraIcons.Remove(aura, from);
        if (!target.HasAura(aura)) return;
        NodeAuraVFX.HandleVFX(target, aura, true);
        target.auras.Remove(aura, out bool wasHidden);
        if (!wasHidden && !hide && !IsQuiet) EnqueueText(target, "-" + aura, BattleTextBouncer.AuraType.BuffFade);
    }

    public static void EnqueueText(Entity? target, string msg, BattleTextBouncer.AuraType type)
    {
        if (target == null) return;
        var texts = CollectionsMarshal.GetValueRefOrAddDefault(_auraTextQueue, target, out _) ??= new();
        texts.Waiting.Enqueue((msg, type));
        if (texts.Waiting.Count > AURA_TEXT_QUEUE_CAP) texts.Waiting.Dequeue();
    }

    /// <summary>Shows the texts that are due.</summary>
    public static void DrainAuraTextQueues()
    {
        if (_auraTextQueue.Count == 0 || Game.IsTalking) return;
        float now = Host.Current.Clock.Now;
        foreach (var (entity, texts) in _auraTextQueue)
        {
            if (!entity.eGO.IsAlive() || texts.Waiting.Count == 0 && now >= texts.Next + AURA_TEXT_INTERVAL) _auraTextQueue.Remove(entity);
            else if (texts.Waiting.Count > 0 && now >= texts.Next)
            {
                var (msg, type) = texts.Waiting.Dequeue();
                BattleTextBouncer.CreateMessage(entity, msg, type)?.ActivateMessage();
                texts.Next = now + AURA_TEXT_INTERVAL;
            }
        }
    }

    public static void Forget() => _auraTextQueue.Clear();
}
