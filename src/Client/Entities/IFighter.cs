namespace Everglow.Entities;

/// <summary>What an entity does in a fight, as far as the entity itself has to tell it something.</summary>
public interface IFighter
{
    /// <summary>The state was set, maybe to the same as before.</summary>
    void TakeState(Entity.State before);
    /// <summary>The player attacks the target.</summary>
    /// <param name="holds">Whether the button is just held down.</param>
    void Attack(bool holds);
    /// <summary>The player walks off, and no longer wants the skill that waits.</summary>
    void ClearQueuedSkill();
    /// <summary>Somebody has died, maybe the one that the player charges at.</summary>
    void AbortChargeOnTargetDeath(Entity? dead);
    /// <summary>Skills no longer block the entity.</summary>
    /// <param name="wholly">Whether results that its skills still wait for are dropped too.</param>
    void Release(bool wholly);
    /// <summary>All auras have ended at once.</summary>
    void EndAuras();
    /// <summary>Shows all hits on a monster before it runs back to its post.</summary>
    void ShowHits();
    /// <summary>The player is beaten, and already dead for all others: he does nothing more until he falls with the last hit.</summary>
    void Lower();
    /// <summary>Lies dead on the ground.</summary>
    void Fall();
    /// <summary>Has come back to life.</summary>
    void Revive();
    /// <summary>The player leaves the cell, or the entity stays behind in it: everything there that is still pending is dropped.</summary>
    void LeaveFrame();
    /// <summary>The figure is removed: damage that will not be shown any more is applied at once.</summary>
    void Vanish();
}

/// <summary>A player's charge at a target, as far as the movement has to tell it something.</summary>
public interface ICharge
{
    /// <summary>The player has arrived, or something blocks the way.</summary>
    void Complete();
    /// <summary>Something else has stopped the player.</summary>
    void Break();
    /// <summary>The player gives the charge up.</summary>
    /// <param name="clearQueue">Whether the queued skill is dropped too.</param>
    void Cancel(bool clearQueue);
}
