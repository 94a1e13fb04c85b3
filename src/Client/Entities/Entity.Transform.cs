using Everglow.Assets;
using Everglow.Audio;
using Everglow.Engine.Animation;
using Everglow.Engine.Physics;
using Everglow.Fight;
using Everglow.Figures;
using Everglow.World;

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
    Action<SceneObject?>? pendingMonTransform;

    public bool isMonTransformed => shape != null;

    /// <summary>Takes a shape; the own figure is hidden until it goes.</summary>
    /// <param name="sfx">What is heard as it comes, and as it goes.</param>
    public void ApplyMonTransform(MonsterShape wanted, float scale, string? sfx = null, string? vfx = null, string? exitSfx = null, string? exitVfx = null)
    {
        RemoveMonTransform(true);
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
                if (token == monTransformToken) (shape, monTransformExitSFX, monTransformExitVFX) = (null, null, null);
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
        animation.OrNull()?.ForgetFlashParts();
        FitNameTag(body);
        if (body.FindDeep("CameraFocus")?.Get<BoxCollider>() is { } focus) focus.Enabled = false;
        if (body.GetBelow<Animator>(true) is { } figure)
        {
            var driver = body.Add<MonTransformAnimationDriver>();
            (driver.animator, driver.emu, driver.walk) = (figure, eGO.GetBelow<EntityMovementUpdater>(true), eGO.GetBelow<Walk>(true));
        }
        OfferTalk(body);
        MarkOpacityDirty();
    }

    /// <summary>Who looks like somebody with something to say is spoken to.</summary>
    void OfferTalk(SceneObject body)
    {
        if (this is not Player player || shape is not { ButtonApopID: > 0 } wanted || Library.Load<Template>("Prefab/NPCButton") is not { } template) return;
        template.Instantiate((body.Find("Apop") ?? body.Find("NameAttach") ?? body).Transform).Get<NPCButton>()?.InitForPlayer(wanted.ButtonApopID, player, wanted.ButtonIcon);
    }

    /// <summary>Gives the own shape back.</summary>
    public void RemoveMonTransform(bool restoreAvatar, bool isSeen = true)
    {
        ForgetPendingShape();
        if (!isMonTransformed) return;
        monTransformToken++;
        if (monTransformGO.IsAlive())
        {
            if (isSeen) PlayMonTransformFX(monTransformExitSFX, monTransformExitVFX);
            monTransformGO.Destroy();
        }
        (shape, monTransformGO, monTransformExitSFX, monTransformExitVFX) = (null, null, null, null);
        animation.OrNull()?.ForgetFlashParts();
        FitNameTag(null);
        if (animation.OrNull() is { currentAnimation: LoopingCombatAnimation } control) control.CancelAction();
        if (restoreAvatar) showAvtRenderers();
    }

    /// <summary>Shows the shape that somebody has had before this client saw him.</summary>
    public void ApplyReplicatedMonTransform(AssetBundleData? bundle, string? linkage, float? scale, string? buttonIcon, int? buttonApopID)
    {
        ForgetPendingShape();
        if (bundle == null || string.IsNullOrEmpty(linkage) || scale is not > 0)
        {
            RemoveMonTransform(true);
            return;
        }
        var wanted = new MonsterShape(bundle, linkage, buttonIcon, buttonApopID ?? 0);
        if (wanted.IsLike(shape)) return;
        if (eGO.IsAlive())
        {
            ApplyMonTransform(wanted, scale.Value);
            return;
        }
        void Later(SceneObject? _)
        {
            OnGameObjectLoaded.Remove(Later);
            pendingMonTransform = null;
            ApplyMonTransform(wanted, scale.Value);
        }
        OnGameObjectLoaded.Add(pendingMonTransform = Later);
    }

    void ForgetPendingShape()
    {
        if (pendingMonTransform != null) OnGameObjectLoaded.Remove(pendingMonTransform);
        pendingMonTransform = null;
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
