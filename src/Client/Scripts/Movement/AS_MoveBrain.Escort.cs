/*
 * Moves the agent behind a target until it reaches escortDestination. UpdateEscort first deals
 * with a change of map or cell, then with arrival, then with the distance to the target, and each
 * of the first two ends the call. They share escortFollowing: StartEscortFollowing sets it when
 * the target is near, StopEscortFollowing clears it when the target is too far off.
 */
using System.Numerics;
using Everglow.World;

namespace Everglow.Scripts;

// Behind somebody, to a destination.
public sealed partial class AS_MoveBrain
{
    const float EscortResumeFraction = 0.8f;

    bool escortFollowing, escortScaleCaptured, escortAwaitingCell, escortMapChanging;

    void UpdateEscort(Transform whom)
    {
        if (escortAwaitingCell)
        {
            SetMoving(false);
            return;
        }
        bool isNewMap = escortMapChanging || HasMapChanged;
        escortMapChanging = false;
        if (isNewMap || TargetFrame is { } cell && lastKnownTargetFrame is { } before && cell != before)
        {
            if (!escortFollowing || !followThroughCells) HandleIdle();
            else if (isNewMap && !followThroughMaps) DestroyLeftBehindByMapChange();
            else Appear(Flat(whom.WorldPosition), 0);
            return;
        }
        SyncPlace();
        if (escortFollowing && escortDestination is { Object.IsActiveInScene: true }
            && Vector2.Distance(Here, Flat(escortDestination.WorldPosition)) <= escortArriveRadius)
        {
            Stop();
            onArriveActionState.OrNull()?.StartActions();
            return;
        }
        var way = Flat(whom.WorldPosition) - Here;
        // At least the catch range, so a caught target cannot count as lost. With a wait distance
        // of 10, following ends beyond 10 and starts again at 8 or nearer, which stops flicker at
        // the limit.
        float distance = way.Length(), waitDistance = MathF.Max(escortWaitDistance, stopDistance + CatchHysteresis);
        if (escortFollowing && distance > waitDistance)
        {
            StopEscortFollowing();
            EndAction();
        }
        else if (!escortFollowing && distance <= EscortResumeFraction * waitDistance) StartEscortFollowing();
        // Once caught, the target may move CatchHysteresis farther off before the agent walks
        // again.
        if (!escortFollowing || distance <= stopDistance || hasCaughtTarget && distance <= stopDistance + CatchHysteresis)
        {
            hasCaughtTarget = escortFollowing;
            FaceDirection(way.X);
            ForgetTrouble();
            HandleIdle();
        }
        else
        {
            hasCaughtTarget = false;
            StepToward(way, distance);
        }
    }

    void StartEscortFollowing()
    {
        escortFollowing = true;
        if (!followThroughCells) return;
        Ride();
        if (!escortScaleCaptured) MeasureScale();
        escortScaleCaptured = true;
    }

    /// <summary>Leaves it in the cell where it lost its target.</summary>
    void StopEscortFollowing()
    {
        escortFollowing = hasCaughtTarget = false;
        if (!followThroughCells || Game.Instance is not { } game || Self.Parent != Game.getEntityContainer().Transform) return;
        var above = Self.Parent.Parent;
        // Goes to the container's own parent, but if that is null or the game's, to the current
        // cell when there is one.
        Self.SetParent(above == null || above == game.Transform ? CurrentCell?.Transform ?? above : above);
    }
}
