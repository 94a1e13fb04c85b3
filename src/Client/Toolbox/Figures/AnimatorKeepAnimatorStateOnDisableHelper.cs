using Everglow.Engine.Animation;

namespace Everglow.Toolbox;

/// <summary>Lets an animator go on where it was when its object comes back.</summary>
public sealed class AnimatorKeepAnimatorStateOnDisableHelper : Component
{
    public Animator? animator;

    protected override void OnCreated() => animator ??= Object.Get<Animator>();

    protected override void OnStart()
    {
        if (animator != null) animator.KeepState = true;
    }
}
