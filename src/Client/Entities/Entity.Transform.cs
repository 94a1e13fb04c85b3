using Everglow.Core.Util;
using Everglow.Engine.Animation;
using Everglow.Engine.Physics;
using Everglow.Entities.Movement;

namespace Everglow.Entities;

/// <summary>The shape of a monster that somebody has taken, and the button over it.</summary>
public sealed record MonsterShape(AssetBundleData Bundle, string Linkage, string? ButtonIcon, int ButtonApopID)
{
    public bool IsLike(MonsterShape? other) => other != null && (Bundle.ID, Linkage, ButtonIcon, ButtonApopID) == (other.Bundle.ID, other.Linkage, other.ButtonIcon, other.ButtonApopID);
}

// For a while it may look like a monster. It stays who it is.
public abstract partial class Entity
{
    MonsterShape? shape;
    SceneObject? monTransformGO;
    string? monTransformExitSFX, monTransformExitVFX;
    int monTransformToken;

    public bool isMonTransformed => shape != null;

    /// <summary>Takes a shape; the own figure is hidden until it goes.</summary>
    public void ApplyMonTransform(MonsterShape wanted, float scale, string? sfx, string? vfx)
    {
        var (exitSfx, exitVfx) = (monTransformExitSFX, monTransformExitVFX);
        if (isMonTransformed) RemoveMonTransform(true);
        (shape, monTransformExitSFX, monTransformExitVFX) = (wanted, exitSfx, exitVfx);
        int token = ++monTransformToken;
        hideAvtRenderers();
        if (animation.OrNull() is { currentAnimation: LoopingCombatAnimation } control) control.CancelAction();
        var archive = (this as Player)?.classBundle;
        ParticlesManager.Instance?.QueueClassParticle(vfx, archive);
        ParticlesManager.Instance?.QueueClassParticle(exitVfx, archive);
        float size = scale > 0 ? scale : 1;
        BundlePrefabLoader.Load(wanted.Bundle, wanted.Linkage, new(size, size, 1), body =>
        {
            if (token != monTransformToken || !eGO.IsAlive())
            {
                body.Destroy();
                if (token == monTransformToken) shape = null;
                return;
            }
            Show(body);
            PlayMonTransformFX(sfx, vfx);
        }, _ =>
        {
            if (token != monTransformToken) return;
            (shape, monTransformExitSFX, monTransformExitVFX) = (null, null, null);
            showAvtRenderers();
        });
    }

    void Show(SceneObject body)
    {
        monTransformGO = body;
        body.Transform.SetParent(eGO!.Transform, false);
        body.Transform.Position = default;
        FitNameTag(body);
        if (body.FindDeep("CameraFocus")?.Get<BoxCollider>() is { } focus) focus.Enabled = false;
        if (body.GetBelow<Animator>(true) is { } figure)
        {
            var driver = body.Add<MonTransformAnimationDriver>();
            (driver.animator, driver.emu, driver.walk) = (figure, eGO.GetBelow<EntityMovementUpdater>(true), eGO.GetBelow<Walk>(true));
        }
        MarkOpacityDirty();
    }

    /// <summary>Gives the own shape back.</summary>
    public void RemoveMonTransform(bool restoreAvatar)
    {
        if (!isMonTransformed) return;
        monTransformToken++;
        if (monTransformGO.IsAlive())
        {
            PlayMonTransformFX(monTransformExitSFX, monTransformExitVFX);
            monTransformGO.Destroy();
        }
        (shape, monTransformGO, monTransformExitSFX, monTransformExitVFX) = (null, null, null, null);
        FitNameTag(null);
        if (animation.OrNull() is { currentAnimation: LoopingCombatAnimation } control) control.CancelAction();
        if (restoreAvatar) showAvtRenderers();
    }

    /// <summary>Shows the shape that somebody has had before this client saw him.</summary>
    public void ApplyReplicatedMonTransform(AssetBundleData? bundle, string? linkage, float? scale, string? buttonIcon, int? buttonApopID)
    {
        if (bundle == null || string.IsNullOrEmpty(linkage) || scale is not > 0)
        {
            RemoveMonTransform(true);
            return;
        }
        var wanted = new MonsterShape(bundle, linkage, buttonIcon, buttonApopID ?? 0);
        if (wanted.IsLike(shape)) return;
        if (eGO.IsAlive()) ApplyMonTransform(wanted, scale.Value, null, null);
        else
        {
            void Later(SceneObject? _)
            {
                OnGameObjectLoaded.Remove(Later);
                ApplyMonTransform(wanted, scale.Value, null, null);
            }
            OnGameObjectLoaded.Add(Later);
        }
    }

    /// <summary>What is heard and seen when the shape goes; what is not given stays as it is.</summary>
    public void SetMonTransformExitFX(string? sfx, string? vfx)
    {
        if (!string.IsNullOrEmpty(sfx)) monTransformExitSFX = sfx;
        if (!string.IsNullOrEmpty(vfx)) monTransformExitVFX = vfx;
    }

    void PlayMonTransformFX(string? sfx, string? vfx)
    {
        if (!eGO.IsAlive()) return;
        if (!string.IsNullOrEmpty(sfx) && mainPlayer?.eGO.OrNull() is { } ear) AudioManager.PlayPanned(eGO.Transform, ear.Transform, isMainPlayer ? SFXType.Me : SFXType.NotMe, sfx);
        if (!string.IsNullOrEmpty(vfx)) NodeParticle.SpawnParticle(this, new("", 0) { particleFX = vfx }, false, this);
    }
}

/// <summary>Lets a borrowed shape walk as its owner does.</summary>
public sealed class MonTransformAnimationDriver : Component
{
    [CodeOnly] public Animator? animator;
    [CodeOnly] public EntityMovementUpdater? emu;
    [CodeOnly] public Walk? walk;
    bool? wasWalking;

    protected override void OnUpdate()
    {
        bool walks = emu is { isWalking: true } || walk is { isWalking: true };
        if (walks == wasWalking || !animator.IsAlive()) return;
        wasWalking = walks;
        animator.Play(walks ? "Walk" : "Idle");
    }
}
