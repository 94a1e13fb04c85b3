using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.Fight;

/// <summary>A spell without damage numbers: those of other players and of monsters.</summary>
public sealed class SpellAnimationObject(IReadOnlyList<Entity> targets, string state, SpellData? spData)
    : AnimationObject(state, animationPriority.InterruptAll)
{
    bool functionCalled, disposed;

    public SpellAnimationObject(Entity target, string state, SpellData? spData) : this([target], state, spData) { }

    public override void OnCast() => showSpell();

    public override void flushIfHitEventMissed(string phase, bool isOver)
    {
        if (isOver) showSpell();
    }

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
