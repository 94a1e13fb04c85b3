namespace Everglow.Figures;

/// <summary>A request to play one state of an entity's animator.</summary>
/// <remarks>Its priority decides whether it may replace the present animation.</remarks>
public class AnimationObject(string animationState, AnimationObject.animationPriority priority = AnimationObject.animationPriority.Low,
    bool isCancellableByMovement = false, float animationSpeed = 1) : IDisposable
{
    public enum animationPriority { Low, Medium, AutoAttack, High, InterruptAll }

    public string animationState { get; } = animationState;
    public animationPriority priority { get; } = priority;
    public bool isCancellableByMovement { get; } = isCancellableByMovement;
    public float animationSpeed { get; } = animationSpeed;
    /// <summary>The skill instance that it belongs to; -1 for none.</summary>
    public int instanceID { get; init; } = -1;
    /// <summary>Whether it has damage, which is shown in any case.</summary>
    public virtual bool bringsDamage => false;
    /// <summary>Whether some of that damage has not been shown yet.</summary>
    public virtual bool owesDamage => false;
    /// <summary>Whether it is the automatic attack, which any skill may interrupt.</summary>
    public virtual bool isAuto => priority == animationPriority.AutoAttack;

    /// <summary>Called just before it plays.</summary>
    public virtual void Activate() { }
    /// <summary>Called at a hit event of the clip.</summary>
    public virtual void OnHit() { }
    /// <summary>Called at a cast event of the clip.</summary>
    public virtual void OnCast() { }
    /// <summary>Shows all its damage now.</summary>
    public virtual void showAll() { }
    /// <summary>Shows damage for which the clip had no event.</summary>
    /// <param name="phase">The reason, for the log.</param>
    /// <param name="isOver">Whether it ends, instead of only being interruptible from now on.</param>
    public virtual void flushIfHitEventMissed(string phase, bool isOver) { }
    /// <summary>Called when it ends and another animation of the same skill instance follows.</summary>
    public virtual void LetGo() => Dispose();

    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    protected virtual void Dispose(bool disposing) { }
}

/// <summary>Emotes and idle animations.</summary>
public sealed class LowPriorityAnimation(string state, bool isCancellableByMovement = false, float speed = 1)
    : AnimationObject(state, animationPriority.Low, isCancellableByMovement, speed);

/// <summary>Holds until another animation begins.</summary>
public sealed class PoseAnimation(string state) : AnimationObject(state, animationPriority.Low, true);

public sealed class HitAnimation(string state) : AnimationObject(state, animationPriority.Medium, true);
public sealed class MediumPriorityAnimation(string state, float speed = 1) : AnimationObject(state, animationPriority.Medium, false, speed);
public sealed class AttackAnimation(string state, float speed = 1) : AnimationObject(state, animationPriority.AutoAttack, false, speed);
public sealed class HighPriorityAnimation(string state, float speed = 1) : AnimationObject(state, animationPriority.High, false, speed);
public sealed class InterruptAllPriorityAnimation(string state, float speed = 1)
    : AnimationObject(state, animationPriority.InterruptAll, false, speed);
public sealed class DeathAnimation(string state) : AnimationObject(state, animationPriority.InterruptAll);
