namespace Everglow.Engine.Animation;

/// <summary>What an animator plays at a moment.</summary>
public readonly struct StateInfo
{
    readonly AnimatorState? state;

    internal StateInfo(AnimatorState? state, float share) => (this.state, Share) = (state, share);

    public string Name => state?.Name ?? "";
    /// <summary>Stands for the name where that is compared often; see <see cref="Animator.Hash"/>.</summary>
    public int Hash => state?.Hash ?? 0;
    /// <summary>The share played of its length; grows past 1 in loops and after the end.</summary>
    public float Share { get; }
    public bool Loop => state is { Loop: true };
    public Clip? Clip => state?.Clip;
}
