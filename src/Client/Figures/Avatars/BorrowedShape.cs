using Everglow.Assets;
using Everglow.Audio;
using Everglow.Engine.Animation;
using Everglow.Engine.Physics;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>Lets an entity look like a monster for a while.</summary>
public sealed class BorrowedShape(Entity it, Figure figure)
{
    MonsterShape? shape;
    SceneObject? monTransformGO;
    string? monTransformExitSFX, monTransformExitVFX;
    int monTransformToken;
    Action<SceneObject?>? pendingMonTransform;

    /// <summary>Shows an effect on an entity whose shape changes.</summary>
    public static Action<Entity, string> ShowEffect { get; set; } = static (_, _) => { };
    /// <summary>Raised when the monster shape of an entity is shown.</summary>
    public static Signal<(Entity It, MonsterShape Shape, SceneObject Body)> Shown { get; } = new();

    public bool isMonTransformed => shape != null;
    public MonsterShape? Present => shape;

    /// <summary>Takes a monster's shape; the entity's own figure is hidden until it ends.</summary>
    /// <param name="sfx">The sound when it begins, and when it ends.</param>
    public void ApplyMonTransform(MonsterShape wanted, float scale, string? sfx = null, string? vfx = null, string? exitSfx = null,
        string? exitVfx = null)
    {
        RemoveMonTransform(true);
        (shape, monTransformExitSFX, monTransformExitVFX) = (wanted, exitSfx, exitVfx);
        int token = ++monTransformToken;
        figure.hideAvtRenderers();
        if (figure.animation.OrNull() is { currentAnimation: LoopingCombatAnimation } control) control.CancelAction();
        var archive = (it as Player)?.classBundle;
        ParticlesManager.Instance?.QueueClassParticle(vfx, archive);
        ParticlesManager.Instance?.QueueClassParticle(exitVfx, archive);
        float size = scale > 0 ? scale : 1;
        BundlePrefabLoader.Load(wanted.Bundle, wanted.Linkage, new(size, size, 1), body =>
        {
            if (token != monTransformToken || !it.eGO.IsAlive())
            {
                body.Destroy();
                if (token == monTransformToken) (shape, monTransformExitSFX, monTransformExitVFX) = (null, null, null);
                return;
            }
            Show(body);
            PlayMonTransformFX(sfx, vfx);
        }, _ =>
        {
            if (token != monTransformToken) return;
            (shape, monTransformExitSFX, monTransformExitVFX) = (null, null, null);
            figure.showAvtRenderers();
        });
    }

    void Show(SceneObject body)
    {
        monTransformGO = body;
        body.Transform.SetParent(it.eGO!.Transform, false);
        body.Transform.Position = default;
        figure.animation.OrNull()?.InvalidateFlashCache();
        it.FitNameToMonTransform(body);
        it.Footprint.Borrow(body);
        if (body.FindDeep("CameraFocus")?.Get<BoxCollider>() is { } focus) focus.Enabled = false;
        // A solid one would get stuck at walls, together with its owner.
        if (body.Get<BoxCollider>() is { } own) own.IsTrigger = true;
        if (body.GetBelow<Animator>(true) is { } animator)
        {
            var driver = body.Add<MonTransformAnimationDriver>();
            (driver.animator, driver.emu, driver.walk) = (animator, it.eGO.GetBelow<EntityMovementUpdater>(true),
                it.eGO.GetBelow<Walk>(true));
        }
        Shown.Raise((it, shape!, body));
        AuraOpacityFader.MarkDirty(it);
    }

    /// <summary>Ends the monster shape.</summary>
    public void RemoveMonTransform(bool restoreAvatar, bool isSeen = true)
    {
        ForgetPendingShape();
        if (!isMonTransformed) return;
        monTransformToken++;
        if (monTransformGO.IsAlive())
        {
            if (isSeen) PlayMonTransformFX(monTransformExitSFX, monTransformExitVFX);
            monTransformGO.IsActive = false;       // both would be seen for a frame
            monTransformGO.Destroy();
        }
        (shape, monTransformGO, monTransformExitSFX, monTransformExitVFX) = (null, null, null, null);
        figure.animation.OrNull()?.InvalidateFlashCache();
        it.RestoreNameAnchor();
        if (figure.animation.OrNull() is { currentAnimation: LoopingCombatAnimation } control) control.CancelAction();
        if (restoreAvatar) figure.showAvtRenderers();
        it.Footprint.Borrow(null);
    }

    /// <summary>Shows the monster shape that an entity took before this client saw it, or its own.</summary>
    public void ApplyReplicatedMonTransform(MonsterShape? wanted, float scale)
    {
        ForgetPendingShape();
        if (wanted == null) RemoveMonTransform(true);
        else if (wanted.IsLike(shape)) return;
        else if (it.eGO.IsAlive()) ApplyMonTransform(wanted, scale);
        else
        {
            void Later(SceneObject? _)
            {
                it.OnGameObjectLoaded.Remove(Later);
                pendingMonTransform = null;
                ApplyMonTransform(wanted, scale);
            }
            it.OnGameObjectLoaded.Add(pendingMonTransform = Later);
        }
    }

    void ForgetPendingShape()
    {
        if (pendingMonTransform != null) it.OnGameObjectLoaded.Remove(pendingMonTransform);
        pendingMonTransform = null;
    }

    /// <summary>The sound and effect for the end of the shape; null keeps the present one.</summary>
    public void SetMonTransformExitFX(string? sfx, string? vfx)
    {
        if (!string.IsNullOrEmpty(sfx)) monTransformExitSFX = sfx;
        if (!string.IsNullOrEmpty(vfx)) monTransformExitVFX = vfx;
    }

    void PlayMonTransformFX(string? sfx, string? vfx)
    {
        if (!it.eGO.IsAlive()) return;
        if (!string.IsNullOrEmpty(sfx) && Entity.mainPlayer?.eGO.OrNull() is { } ear)
            AudioManager.PlayPanned(it.eGO.Transform, ear.Transform, it.isMainPlayer ? SFXType.Me : SFXType.NotMe, sfx);
        if (!string.IsNullOrEmpty(vfx)) ShowEffect(it, vfx);
    }
}

/// <summary>Lets a monster shape walk when its owner walks.</summary>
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
