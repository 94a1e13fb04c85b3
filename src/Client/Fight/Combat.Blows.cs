using System.Numerics;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.World;

namespace Everglow.Fight;

// What makes a blow felt: both hold for a moment, whoever is hit gives way, sparks fly, and the picture moves under heavy ones.
public sealed partial class Combat
{
    const float HoldTime = 0.05f, HeavyShare = 0.25f, HeavyPush = 1.6f, Nudge = 0.22f, NudgeTime = 0.16f;

    static void Feel(BattleTextBouncer blow)
    {
        if (blow is not { damageAmount: > 0, type: BattleTextBouncer.DamageType.Normal or BattleTextBouncer.DamageType.Crit, sourceEntity: { } by, targetEntity: { } hit } || by == hit) return;
        if (hit is Monster { DisableHitFlash: true } || by.eGO.OrNull() is not { } striker || hit.eGO.OrNull() is not { } struck) return;
        bool isHeavy = blow.type == BattleTextBouncer.DamageType.Crit || blow.damageAmount >= HeavyShare * hit.MaxHP;
        float way = struck.Transform.WorldPosition.X < striker.Transform.WorldPosition.X ? -1 : 1;
        hit.avt.OrNull()?.getAnimator().OrNull()?.Pause(HoldTime);
        Recoil.Push(hit, way, isHeavy ? HeavyPush : 1);
        if (isHeavy) UICameraShake.instance.OrNull()?.Shake(Nudge, NudgeTime);
        // Those who throw or conjure are far from where it lands, which has its own look.
        if (by.animation.OrNull()?.currentAnimation is not CombatAnimationObject { hasSpell: false }) return;
        by.avt.OrNull()?.getAnimator().OrNull()?.Pause(HoldTime);
        var at = ResolveAttachTransform(struck.Transform, "Cast").WorldPosition - new Vector3(way * hit.GetFootprintWidth() / 4, 0, 0);
        if (SpawnImpactObject(by, "Contact", at) is not { } sparks) return;
        ApplyZOrder(sparks, at.Y - struck.Transform.WorldPosition.Y);
        Begin(sparks);
    }
}
