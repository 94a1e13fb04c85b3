using Everglow.Engine.Platform;
using Everglow.Entities;
using Everglow.World;

namespace Everglow.Scripts;

/// <summary>
/// The race against the clock. There is one at a time. It goes on when the player changes maps, unless it belongs to one cell.
/// </summary>
public static class TimeTrialManager
{
    const string BestTimeKeyPrefix = "TimeTrial_Best_";

    sealed record RunningTrial(string TrialID, float StartTime, float TimeLimitSeconds, SceneObject? OnTimeoutActionState,
        bool EndsOnLeave);

    /// <summary>Lets the time run out, in whatever scene the player is.</summary>
    sealed class Driver : Component
    {
        protected override void OnEnabled() => Hear(Entity.DeathStarted, static who =>
        {
            if (who == Entity.mainPlayer) GiveUp();
        });

        protected override void OnUpdate() => Tick();
    }

    [PerVisit] static RunningTrial? current;
    [PerVisit] static bool isGivenUp;
    static Driver? driver;

    /// <summary>Raised with the name of a race that begins, and of one whose time is over or that the player has given up.</summary>
    public static Signal<string> TrialStarted { get; } = new();
    public static Signal<string> TrialFailed { get; } = new();
    /// <summary>Raised when the player has reached the end.</summary>
    public static Signal<(string TrialID, float ElapsedSeconds, bool IsNewBest)> TrialStopped { get; } = new();

    static float Now => Host.Current.Clock.Now;
    public static bool IsRunning => current != null;
    public static string? RunningTrialID => current?.TrialID;
    public static float ElapsedSinceStart => current == null ? 0 : Now - current.StartTime;
    /// <summary>Null without a limit.</summary>
    public static float? TimeRemaining =>
        current is { TimeLimitSeconds: > 0 and var limit } ? MathF.Max(limit - ElapsedSinceStart, 0) : null;
    public static float GetBestTime(string trialID) =>
        float.TryParse(ServerStore.GetText(BestTimeKeyPrefix + trialID), out float best) ? best : 0;

    /// <summary>Begins a race; another one that still runs is forgotten.</summary>
    /// <param name="onTimeout">What runs when the time is over.</param>
    /// <param name="endsOnLeave">Whether who leaves the cell or dies has given it up, as if the time were over.</param>
    public static void StartTrial(string trialID, float timeLimitSeconds, SceneObject? onTimeout, bool endsOnLeave = false)
    {
        if (!driver.IsAlive())
        {
            driver = new SceneObject("[TimeTrialManager]").Add<Driver>();
            Scenes.Keep(driver.Object);
        }
        Area.changingMaps.Add(GiveUp);             // again for each visit, which clears the listeners at its end
        (current, isGivenUp) = (new(trialID, Now, timeLimitSeconds, onTimeout, endsOnLeave), false);
        TrialStarted.Raise(trialID);
    }

    /// <summary>Ends a race at its end.</summary>
    /// <returns>Whether it was the one that runs.</returns>
    public static bool StopTrial(string trialID, out float elapsedSeconds, out bool isNewBest)
    {
        (elapsedSeconds, isNewBest) = (0, false);
        if (current?.TrialID != trialID || isGivenUp) return false;
        elapsedSeconds = ElapsedSinceStart;
        current = null;
        isNewBest = GetBestTime(trialID) is var best && (best <= 0 || elapsedSeconds < best);
        if (isNewBest)
        {
            ServerStore.SetText(BestTimeKeyPrefix + trialID, elapsedSeconds.ToString("R"));
            Store.Save();
        }
        TrialStopped.Raise((trialID, elapsedSeconds, isNewBest));
        return true;
    }

    public static void CancelTrial() => current = null;

    /// <summary>The race ends in the next frame, because what it shows now would vanish with the old cell.</summary>
    static void GiveUp() => isGivenUp = current is { EndsOnLeave: true };

    static void Tick()
    {
        if (current is not { } trial || !isGivenUp && (trial.TimeLimitSeconds <= 0 || ElapsedSinceStart < trial.TimeLimitSeconds)) return;
        current = null;
        TrialFailed.Raise(trial.TrialID);
        if (trial.OnTimeoutActionState.OrNull() is not { } after) return;
        if (after.Get<ActionState>() is { } state) state.StartActions();
        else ActionState.StartActionsWithNoActionState(after);
    }

    /// <summary>Minutes and seconds, such as "1:15.50".</summary>
    public static string FormatTime(float seconds)
    {
        // Rounded first, so that no minute has sixty seconds.
        int hundredths = (int)MathF.Round(MathF.Max(seconds, 0) * 100);
        return $"{hundredths / 6000}:{hundredths % 6000 / 100f:00.00}";
    }
}
