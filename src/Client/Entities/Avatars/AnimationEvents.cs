using Everglow.AudioFx;

namespace Everglow.Entities.Avatars;

/// <summary>Stands beside an animator and tells the moments of its clips.</summary>
public sealed class AnimationEvents : Component
{
    /// <summary>The object of the entity that is animated.</summary>
    [CodeOnly] public SceneObject? parentGameObject;

    /// <summary>Plays one of the sounds in the list.</summary>
    [Bindable]
    public void PlayEngine2DSoundFX(string soundName)
    {
        string[] names = soundName.Split(',');
        AudioManager.Play(names[Random.Shared.Next(names.Length)].Trim());
    }
}
