using Everglow.Engine.Platform;

namespace Everglow.Scripts;

/// <summary>The race against the clock. There is one at a time, and it goes on when the player changes maps.</summary>
public static class TimeTrialManager
{
    const string BestTimeKeyPrefix = "TimeTrial_Best_";

    sealed record RunningTrial(string TrialID, float StartTime, float TimeLimitSeconds, SceneObject? OnTimeoutActionState);

    /// <summary>Lets the time run out, in whatever scene the player is.</summary>
    sealed class Driver : Component
    {
        protected override void OnUpdate() => Tick();
    }

    [PerVisit] static RunningTrial? current;
    static Driver? driver;

    /// <summary>Raised with the name of a race that begins, and of one whose time is over.</summary>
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
    public static void StartTrial(string trialID, float timeLimitSeconds, SceneObject? onTimeout)
    {
        if (!driver.IsAlive())
        {
            driver = new SceneObject("[TimeTrialManager]").Add<Driver>();
            Scenes.Keep(driver.Object);
        }
        current = new(trialID, Now, timeLimitSeconds, onTimeout);
        TrialStarted.Raise(trialID);
    }

    /// <summary>Ends a race at its end.</summary>
    /// <returns>Whether it was the one that runs.</returns>
    public static bool StopTrial(string trialID, out float elapsedSeconds, out bool isNewBest)
    {
        (elapsedSeconds, isNewBest) = (0, false);
        if (current?.TrialID != trialID) return false;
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

    static void Tick()
    {
        if (current is not { TimeLimitSeconds: > 0 } trial || ElapsedSinceStart < trial.TimeLimitSeconds) return;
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
