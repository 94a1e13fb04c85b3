using Everglow.Engine.Scene;

namespace Everglow.Engine.Audio;

/// <summary>Where the player's ears are.</summary>
public sealed class AudioListener : Component
{
    /// <summary>The one switched on last.</summary>
    public static AudioListener? Current { get; internal set; }

    protected override void OnEnabled() => Current = this;

    protected override void OnDisabled()
    {
        if (Current == this) Current = null;
    }
}
