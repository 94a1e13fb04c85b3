using Everglow.Engine.Animation;

namespace Everglow.Toolbox;

/// <summary>Keeps the state of an animator while its object is disabled.</summary>
[ForArchives]
public sealed class AnimatorKeepAnimatorStateOnDisableHelper : Component
{
    public Animator? animator;

    protected override void OnCreated() => animator ??= Object.Get<Animator>();

    protected override void OnStart()
    {
        if (animator != null) animator.KeepState = true;
    }
}
