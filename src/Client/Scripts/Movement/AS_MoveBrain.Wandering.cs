/*
 * Runs the idle walks as a routine beside OnUpdate. HandleIdle is called again in each idle frame,
 * so EnsureWandering starts Wander only when none is running, and StopWandering has to end it
 * before a chase steps the piece. Wander reads homePosition, which EnsureWandering fills first.
 */
using System.Numerics;

namespace Everglow.Scripts;

// Wandering: now and then a walk to a point near its home.
[ForArchives]
public sealed partial class AS_MoveBrain
{
    void HandleIdle()
    {
        if (wanderWhileIdle) EnsureWandering(true);
        else
        {
            StopWandering();
            SetMoving(false);
        }
    }

    void EnsureWandering(bool reanchorOrigin)
    {
        if (wanderRoutine is { IsRunning: true }) return;
        // True makes the present place the new home, as after a chase; false keeps an earlier one.
        if (reanchorOrigin || homePosition == null) homePosition = Here;
        if (debugLogging)
            Log.Info($"[AS_MoveBrain] {Self.Object.Name} EnsureWandering: homePosition={homePosition}, radius={radius}, mode={mode}");
        wanderRoutine = Run(Wander());
    }

    void StopWandering()
    {
        if (wanderRoutine == null) return;
        wanderRoutine.Stop();
        wanderRoutine = null;
        if (debugLogging) Log.Info($"[AS_MoveBrain] {Self.Object.Name} StopWandering");
    }

    IEnumerator<Wait> Wander()
    {
        while (true)
        {
            SetMoving(false);
            yield return Wait.Seconds(Chance.Between(minPause, maxPause));
            // With 0.7 it stays about three times in ten and pauses again.
            if (Random.Shared.NextSingle() > moveChance) continue;
            var goal = (originOverride.OrNull() is { } origin ? Flat(origin.WorldPosition) : homePosition!.Value)
                + Chance.InCircle() * radius;
            // A walk ends within 0.05 of its goal, or after 3 seconds in a row without movement,
            // as when the goal lies behind a wall.
            for (float stuck = 0; stuck < LongestStuckWalk && Vector2.Distance(Here, goal) > 0.05f;)
            {
                var direction = BlendWithSeparation(Unit(goal - Here));
                var next = Here + direction * MathF.Min(EffectiveSpeed * Clock.Delta, Vector2.Distance(Here, goal));
                if (mode == MoveBrainMode.Flee) next = ApplyLeashConstraints(next);
                stuck = Step(next, direction) ? 0 : stuck + Clock.Delta;
                yield return Wait.NextFrame;
            }
        }
    }
}
