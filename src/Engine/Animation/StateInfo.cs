namespace Everglow.Engine.Animation;

/// <summary>The state that an animator is playing, and how far it is.</summary>
public readonly struct StateInfo
{
    readonly AnimatorState? state;

    internal StateInfo(AnimatorState? state, float share) => (this.state, Share) = (state, share);

    public string Name => state?.Name ?? "";
    /// <summary>A number for the name, for code that compares it often; see <see cref="Animator.Hash"/>.</summary>
    public int Hash => state?.Hash ?? 0;
    /// <summary>Elapsed time as a share of its length; grows past 1 in loops and after the end.</summary>
    public float Share { get; }
    public bool Loop => state is { Loop: true };
    public Clip? Clip => state?.Clip;
}
