using Everglow.Audio;
using Everglow.Engine.Animation;

namespace Everglow.Figures;

/// <summary>Sits beside an animator and passes on the events of its clips.</summary>
[ForArchives]
public sealed class AnimationEvents : Component, IStateListener
{
    [CodeOnly] public SceneObject? parentGameObject;
    /// <summary>Decides what this animator plays.</summary>
    [CodeOnly] public EntityAnimationControl? boundEntityAnim;

    /// <summary>Makes the listener that handles the states of an animator.</summary>
    public static Func<AnimationEvents, IStateListener> MakeListener { get; set; } = null!;
    readonly IStateListener listener;

    public AnimationEvents() => listener = MakeListener(this);

    public EntityAnimationControl? getEntityAnim() => boundEntityAnim.OrNull() ?? Object.GetAbove<EntityAnimationControl>(true);

    void IStateListener.Entered(in StateInfo state) => listener.Entered(state);
    void IStateListener.Updated(in StateInfo state) => listener.Updated(state);
    void IStateListener.Left(in StateInfo state) => listener.Left(state);

    /// <summary>Plays one of the sounds in the list.</summary>
    [Bindable]
    public void PlayEngine2DSoundFX(string soundName)
    {
        string[] names = soundName.Split(',');
        AudioManager.Play(names[Random.Shared.Next(names.Length)].Trim());
    }
}
