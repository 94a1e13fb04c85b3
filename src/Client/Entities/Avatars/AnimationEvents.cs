using Everglow.AudioFx;
using Everglow.Engine.Animation;

namespace Everglow.Entities.Avatars;

/// <summary>Stands beside an animator and tells the moments of its clips.</summary>
public sealed class AnimationEvents : Component, IStateListener
{
    const string InterruptableMark = "AnimationInterruptable";

    /// <summary>The object of the entity that is animated.</summary>
    [CodeOnly] public SceneObject? parentGameObject;
    /// <summary>The one who decides what this figure plays.</summary>
    [CodeOnly] public EntityAnimationControl? boundEntityAnim;

    float interruptableAt = float.MaxValue;

    public EntityAnimationControl? getEntityAnim() => boundEntityAnim.OrNull() ?? Object.GetAbove<EntityAnimationControl>(true);

    void IStateListener.Entered(in StateInfo state)
    {
        interruptableAt = float.MaxValue;
        foreach (var mark in state.Clip?.Marks ?? [])
            if (mark.Name == InterruptableMark) interruptableAt = mark.Time / state.Clip!.Length;
    }

    void IStateListener.Updated(in StateInfo state)
    {
        if (state.Share < interruptableAt) return;
        interruptableAt = float.MaxValue;
        boundEntityAnim.OrNull()?.animationInterruptable(state.Name);
    }

    void IStateListener.Left(in StateInfo state) => boundEntityAnim.OrNull()?.animationDone(state.Name);

    /// <summary>Plays one of the sounds in the list.</summary>
    [Bindable]
    public void PlayEngine2DSoundFX(string soundName)
    {
        string[] names = soundName.Split(',');
        AudioManager.Play(names[Random.Shared.Next(names.Length)].Trim());
    }
}
