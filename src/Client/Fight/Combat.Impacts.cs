using System.Numerics;
using Everglow.Audio;
using Everglow.Engine.Graphics;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Ui;
using DamageType = Everglow.Fight.BattleTextBouncer.DamageType;

namespace Everglow.Fight;

// The effects and sounds of hits.
public sealed partial class Combat
{
    static readonly string[] hitSoundPool = ["SFX_Hit1", "SFX_Hit2"];
    static readonly string[] missSoundPool = ["SFX_Miss", "SFX_Miss_A", "SFX_Miss_B", "SFX_Miss_C"];

    /// <summary>Own hits are louder than those of others.</summary>
    public static SFXType Relation(Entity? caster, Entity? target) =>
        caster is { isMainPlayer: true } || target is { isMainPlayer: true } ? SFXType.Me : SFXType.NotMe;

    /// <summary>Some casters have a sound of their own for their hits.</summary>
    public void PlayHitSound(Entity? caster, Entity? target, DamageType kind)
    {
        if (target?.eGO.OrNull() is not { } at || Entity.mainPlayer?.eGO.OrNull() is not { } ear) return;
        var relation = Relation(caster, target);
        if (kind is DamageType.Dodge or DamageType.Miss or DamageType.Blocked)
            AudioManager.PlayPanned(at.Transform, ear.Transform, relation, Pick(missSoundPool));
        else if (caster?.eGO.OrNull()?.GetBelow<SFXPlayer>() is { } own)
            AudioManager.PlayPanned(at.Transform, ear.Transform, relation, "", own, MixerTrack.TagType.ATTACK);
        else
            AudioManager.PlayPanned(at.Transform, ear.Transform, relation, kind == DamageType.Crit ? "SFX_Hit3" : Pick(hitSoundPool));
    }

    /// <summary>The sound of a result: healing does not sound like a hit.</summary>
    public void PlayResultSound(Entity? caster, Entity? target, DamageType kind, int damage)
    {
        if (damage < 0) PlayHealSound(caster, target);
        else PlayHitSound(caster, target, kind);
    }

    static string Pick(string[] names) => names[Random.Shared.Next(names.Length)];

    public void PlayHealSound(Entity? caster, Entity? target)
    {
        if (target?.eGO.OrNull() is { } at && Entity.mainPlayer?.eGO.OrNull() is { } ear)
            AudioManager.PlayPanned(at.Transform, ear.Transform, Relation(caster, target), "sfx_healer_healingword");
    }

    /// <summary>Plays the impact sound that a skill has set for an effect.</summary>
    public void PlayImpactSound(Entity? caster, string effect)
    {
        if (caster?.eGO.OrNull() is not { } from || Entity.mainPlayer?.eGO.OrNull() is not { } ear) return;
        if (caster.animation.OrNull()?.Cues.queuedImpactSound.GetValueOrDefault(effect) is not { } cue) return;
        AudioManager.PlayPanned(from.Transform, ear.Transform, Relation(caster, null), cue.sound, null,
            MixerTrack.TagType.NONE, cue.minPitch, cue.maxPitch);
    }

    static SceneObject? SpawnImpactObject(Entity? caster, string effect, Vector3 position)
    {
        if (ParticlesManager.Instance?.GetParticle(effect, caster) is not { } template) return null;
        var made = template.Instantiate(CombatPlayer.ProjectileContainer, false, false);
        made.Transform.WorldPosition = position;
        PlayerSkillFX.Tag(made, caster);
        TimedKill.Ensure(made);
        return made;
    }

    /// <summary>Shows an effect on a target that was hit.</summary>
    /// <param name="attach">The place on the figure; see <see cref="ResolveAttachTransform"/>.</param>
    /// <param name="follow">Whether the effect moves with the target.</param>
    public void CreateBoom(Entity? caster, string effect, Entity target, bool noSound, string attach, bool follow)
    {
        if (target.eGO.OrNull() is not { } hit) return;
        var at = ResolveAttachTransform(hit.Transform, attach);
        if (SpawnImpactObject(caster, effect, at.WorldPosition) is { } made)
        {
            if (follow) made.Add<UIFollowObject>().followObject = at;
            ApplyZOrder(made, made.Transform.WorldPosition.Y - hit.Transform.WorldPosition.Y);
            Begin(made);
        }
        if (!noSound) PlayImpactSound(caster, effect);
    }

    public void CreateBoom(Entity? caster, string effect, Vector3 position, bool noSound)
    {
        if (SpawnImpactObject(caster, effect, position) is { } made) Begin(made);
        if (!noSound) PlayImpactSound(caster, effect);
    }

    static void Begin(SceneObject effect)
    {
        ScaleVFX(effect, false);
        effect.IsActive = true;
    }

    /// <summary>The chest ("Cast"), the place over the head ("Apop"), or the feet.</summary>
    public static Transform ResolveAttachTransform(Transform root, string? attach)
    {
        var place = attach switch
        {
            "Cast" => root.Object.FindDeep("CastTarget"),
            "Apop" => root.Object.FindDeep("Apop"),
            _ => null,
        };
        return place?.Transform ?? root;
    }

    /// <summary>Draws an effect just in front of the entities at the same depth.</summary>
    public static void ApplyZOrder(SceneObject effect, float yOffset)
    {
        if (effect.Get<SortingGroup>() == null) effect.Add<SortingGroup>();
        (effect.Get<ZOffset>() ?? effect.Add<ZOffset>()).yOffset = yOffset + 0.5f;
    }

    /// <summary>Scales an effect like the entities in this cell.</summary>
    /// <param name="negate">Whether to mirror it.</param>
    public static void ScaleVFX(SceneObject effect, bool negate)
    {
        var size = SizeInCell(effect);
        effect.Transform.Scale = size with { X = negate ? -size.X : size.X };
    }

    static Vector3 SizeInCell(SceneObject effect)
    {
        var own = effect.Transform.Scale;
        if (Entity.mainPlayer is not { } player) return own;
        return new(player.ScaleToEntity(own.X, true), player.ScaleToEntity(own.Y, false), own.Z);
    }

    /// <summary>The same for an effect that is a child of an entity of any size.</summary>
    public static void ScaleVFXUnderParent(SceneObject effect)
    {
        var size = SizeInCell(effect);
        var above = effect.Transform.Parent?.WorldScale ?? Vector3.One;
        effect.Transform.Scale = new(size.X / SafeAxis(above.X), size.Y / SafeAxis(above.Y), size.Z);
    }

    /// <summary>A scale to divide by, without its sign.</summary>
    public static float SafeAxis(float scale) => MathF.Abs(scale) < 1e-4f ? 1 : MathF.Abs(scale);
}
