using Everglow.Entities;
using Everglow.Fight;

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

/// <summary>A spell that brings no damage of its own: others' spells, and those of monsters.</summary>
public sealed class SpellAnimationObject(IReadOnlyList<Entity> targets, string state, SpellData? spData) : AnimationObject(state, animationPriority.InterruptAll)
{
    bool functionCalled, disposed;

    public SpellAnimationObject(Entity target, string state, SpellData? spData) : this([target], state, spData) { }

    /// <summary>The moment at which the spell leaves the hand.</summary>
    public void showSpell()
    {
        if (functionCalled || disposed) return;
        functionCalled = true;
        if (spData != null && targets.Count > 0) SpellData.Launch(spData, targets, null, null);
        Dispose();
    }

    protected override void Dispose(bool disposing)
    {
        if (disposed) return;
        disposed = true;
        spData?.Cleanup();
    }
}
