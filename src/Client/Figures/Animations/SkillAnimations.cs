namespace Everglow.Figures;

/// <summary>An attack whose hitbox this client tests while it plays. Nothing replaces it before the server knows the targets.</summary>
public sealed class HitboxRegisterAnimation(string state, float speed = 1)
    : AnimationObject(state, animationPriority.InterruptAll, false, speed)
{
    public bool inputSent;
    /// <summary>The question of the server that it answers; null for other entities.</summary>
    public string? Slot, ContextId;
}

/// <summary>Held and cast skills: loops until another animation begins.</summary>
public sealed class LoopingCombatAnimation(string state, float speed = 1)
    : AnimationObject(state, animationPriority.InterruptAll, false, speed)
{
    /// <summary>The slot of its skill; -1 for none.</summary>
    public int slot { get; init; } = -1;
}
