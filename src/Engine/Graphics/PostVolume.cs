using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

/// <summary>Provides the effects for cameras with <see cref="Camera.PostEffects"/>. The volume enabled last applies.</summary>
[ForArchives]
public sealed class PostVolume : Component
{
    static readonly List<PostVolume> Running = [];

    /// <summary>Can be replaced at any time.</summary>
    public PostProfile? Profile { get; set; }
    /// <summary>The strength of the effects, from 0 to 1.</summary>
    public float Weight { get; set; } = 1;

    internal static PostVolume? Current => Running.Count == 0 ? null : Running[^1];
    internal static void Reset() => Running.Clear();

    private protected override void Switched()
    {
        if (IsOn) Running.Add(this);
        else Running.Remove(this);
    }
}
