using Everglow.Audio;
using Everglow.Engine.Animation;

namespace Everglow.Figures;

/// <summary>Stands beside an animator and tells the moments of its clips.</summary>
public sealed class AnimationEvents : Component, IStateListener
{
    /// <summary>The object of the entity that is animated.</summary>
    [CodeOnly] public SceneObject? parentGameObject;
    /// <summary>The one who decides what this figure plays.</summary>
    [CodeOnly] public EntityAnimationControl? boundEntityAnim;

    readonly OnAnimationExit cues;

    public AnimationEvents() => cues = new(this);

    public EntityAnimationControl? getEntityAnim() => boundEntityAnim.OrNull() ?? Object.GetAbove<EntityAnimationControl>(true);

    void IStateListener.Entered(in StateInfo state) => cues.Enter(state);
    void IStateListener.Updated(in StateInfo state) => cues.Update(state);
    void IStateListener.Left(in StateInfo state) => cues.Leave(state);

    /// <summary>Plays one of the sounds in the list.</summary>
    [Bindable]
    public void PlayEngine2DSoundFX(string soundName)
    {
        string[] names = soundName.Split(',');
        AudioManager.Play(names[Random.Shared.Next(names.Length)].Trim());
    }
}
