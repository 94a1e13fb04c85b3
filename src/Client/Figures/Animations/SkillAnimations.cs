namespace Everglow.Figures;

/// <summary>A blow whose reach this client finds out while it plays. Nothing takes its place before the server knows whom it touched.</summary>
public sealed class HitboxRegisterAnimation(string state, float speed = 1) : AnimationObject(state, animationPriority.InterruptAll, false, speed)
{
    public bool inputSent;
    /// <summary>The question that it answers; none for what others do.</summary>
    public string? Slot, ContextId;
}

/// <summary>Held and cast skills: goes on until something else begins.</summary>
public sealed class LoopingCombatAnimation(string state, float speed = 1) : AnimationObject(state, animationPriority.InterruptAll, false, speed)
{
    /// <summary>The skill that it belongs to; -1 for none.</summary>
    public int slot { get; init; } = -1;
}
