using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

/// <summary>Gives cameras with <see cref="Camera.PostEffects"/> their effects. The one switched on last counts.</summary>
public sealed class PostVolume : Component
{
    static readonly List<PostVolume> Running = [];

    /// <summary>May be replaced at any time.</summary>
    public PostProfile? Profile { get; set; }
    /// <summary>The share of the effects that is drawn.</summary>
    public float Weight { get; set; } = 1;

    internal static PostVolume? Current => Running.Count == 0 ? null : Running[^1];
    internal static void Reset() => Running.Clear();

    private protected override void Switched()
    {
        Running.Remove(this);
        if (IsOn) Running.Add(this);
    }
}
