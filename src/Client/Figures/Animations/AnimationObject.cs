namespace Everglow.Figures;

/// <summary>A wish to play one state of an entity's figure. Its priority decides whether it may take the place of what plays already.</summary>
public class AnimationObject(string animationState, AnimationObject.animationPriority priority = AnimationObject.animationPriority.Low, bool isCancellableByMovement = false, float animationSpeed = 1) : IDisposable
{
    public enum animationPriority { Low, Medium, AutoAttack, High, InterruptAll }

    public string animationState { get; } = animationState;
    public animationPriority priority { get; } = priority;
    /// <summary>Whether a step ends it.</summary>
    public bool isCancellableByMovement { get; } = isCancellableByMovement;
    public float animationSpeed { get; } = animationSpeed;
    /// <summary>The run of a skill that it belongs to; -1 for none.</summary>
    public int instanceID { get; init; } = -1;
    /// <summary>Whether it brings damage, which is seen in any case.</summary>
    public virtual bool bringsDamage => false;
    /// <summary>Whether it is the automatic attack, which any skill may cut short.</summary>
    public virtual bool isAuto => priority == animationPriority.AutoAttack;

    /// <summary>It is about to play: takes the first damage that it is to show.</summary>
    public virtual void Activate() { }
    /// <summary>The weapon lands.</summary>
    public virtual void OnHit() { }
    /// <summary>The spell leaves the hand.</summary>
    public virtual void OnCast() { }
    /// <summary>Shows all its damage now.</summary>
    public virtual void showAll() { }
    /// <summary>Shows what its clip gave no moment for.</summary>
    /// <param name="phase">Why now, for the log.</param>
    /// <param name="isOver">Whether it ends, or may only be broken off from now on.</param>
    public virtual void ShowMissed(string phase, bool isOver) { }
    /// <summary>It ends, and another animation of the same run follows.</summary>
    public virtual void LetGo() => Dispose();

    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    protected virtual void Dispose(bool disposing) { }
}

/// <summary>Emotes and what somebody does at rest.</summary>
public sealed class LowPriorityAnimation(string state, bool isCancellableByMovement = false, float speed = 1) : AnimationObject(state, animationPriority.Low, isCancellableByMovement, speed);

/// <summary>Holds until something else begins.</summary>
public sealed class PoseAnimation(string state) : AnimationObject(state, animationPriority.Low, true);

public sealed class HitAnimation(string state) : AnimationObject(state, animationPriority.Medium, true);
public sealed class MediumPriorityAnimation(string state, float speed = 1) : AnimationObject(state, animationPriority.Medium, false, speed);
public sealed class AttackAnimation(string state, float speed = 1) : AnimationObject(state, animationPriority.AutoAttack, false, speed);
public sealed class HighPriorityAnimation(string state, float speed = 1) : AnimationObject(state, animationPriority.High, false, speed);
public sealed class InterruptAllPriorityAnimation(string state, float speed = 1) : AnimationObject(state, animationPriority.InterruptAll, false, speed);
public sealed class DeathAnimation(string state) : AnimationObject(state, animationPriority.InterruptAll);
