using System.Numerics;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.World;
using DamageType = Everglow.Fight.BattleTextBouncer.DamageType;

namespace Everglow.Fight;

// What makes a hit felt: both figures pause briefly, the target recoils, sparks fly, and the camera shakes at heavy hits.
public sealed partial class Combat
{
    const float HoldTime = 0.05f, HeavyShare = 0.25f, HeavyPush = 1.6f, Nudge = 0.22f, NudgeTime = 0.16f, Arm = 3.4f;

    static void Feel(BattleTextBouncer damage)
    {
        if (damage is not { damageAmount: > 0, type: DamageType.Normal or DamageType.Crit }) return;
        if (damage is not { sourceEntity: { } by, targetEntity: { } hit } || by == hit || hit is Monster { DisableHitFlash: true }) return;
        if (by.eGO.OrNull() is not { } attacker || hit.eGO.OrNull() is not { } target) return;
        bool isHeavy = damage.type == DamageType.Crit || damage.damageAmount >= HeavyShare * hit.MaxHP;
        float way = target.Transform.WorldPosition.X < attacker.Transform.WorldPosition.X ? -1 : 1;
        hit.avt.OrNull()?.getAnimator().OrNull()?.Pause(HoldTime);
        Recoil.Push(hit, way, isHeavy ? HeavyPush : 1);
        if (isHeavy) UICameraShake.instance.OrNull()?.Shake(Nudge, NudgeTime);
        // A projectile or spell lands far from its caster, and has its own effect there.
        if (by.animation.OrNull()?.currentAnimation is not CombatAnimationObject { hasSpell: false }) return;
        by.avt.OrNull()?.getAnimator().OrNull()?.Pause(HoldTime);
        var at = MeetingPoint(by, hit, way);
        if (SpawnImpactObject(by, "Contact", at) is not { } sparks) return;
        ApplyZOrder(sparks, at.Y - target.Transform.WorldPosition.Y);
        Begin(sparks);
    }

    /// <summary>Where a blow meets its target: on the near side of the chest, but of a giant only as high and far as the attacker reaches.
    /// </summary>
    static Vector3 MeetingPoint(Entity by, Entity hit, float way)
    {
        var (from, foot) = (by.eGO!.Transform.WorldPosition, hit.eGO!.Transform.WorldPosition);
        var chest = ResolveAttachTransform(hit.eGO.Transform, "Cast").WorldPosition;
        float away = way * (chest.X - from.X);
        float across = MathF.Max(away - hit.GetFootprintWidth() / 4, MathF.Min(away, by.ScaleToEntity(Arm, true)));
        return new(from.X + way * across, MathF.Min(chest.Y, foot.Y + by.ScaleToEntity(Arm, false)), chest.Z);
    }
}
