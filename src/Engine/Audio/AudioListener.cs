using Everglow.Engine.Scene;

namespace Everglow.Engine.Audio;

/// <summary>The point from which distances to sounds are measured.</summary>
public sealed class AudioListener : Component
{
    /// <summary>The one enabled last.</summary>
    public static AudioListener? Current { get; internal set; }

    protected override void OnEnabled() => Current = this;

    protected override void OnDisabled()
    {
        if (Current == this) Current = null;
    }
}
