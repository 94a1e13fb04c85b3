namespace Everglow.Scripts;

/// <summary>Begins a race against the clock.</summary>
[ForArchives]
public sealed class AS_StartTimeTrial : ActionScriptWithEndActions
{
    public string trialID = "TimeTrial";
    /// <summary>0 for a race without a limit.</summary>
    public float timeLimitSeconds = 60;
    /// <summary>What runs when the time is over. It must be switched on then, so it is no state of a manager.</summary>
    public SceneObject? onTimeoutActionState;
    /// <summary>Whether who leaves the cell or dies has given it up. Other races can lead through several cells.</summary>
    public bool endsOnLeave;

    public override string CustomInspectorName() =>
        $"Start Time Trial \"{trialID}\" ({(timeLimitSeconds > 0 ? $"{timeLimitSeconds:0}s limit" : "no limit")})";

    public override void StartAction()
    {
        TimeTrialManager.StartTrial(trialID, timeLimitSeconds, onTimeoutActionState, endsOnLeave);
        EndAction();
    }
}

/// <summary>Ends a race at its end, and remembers how it went in variables.</summary>
[ForArchives]
public sealed class AS_StopTimeTrial : ActionScriptWithEndActions
{
    public string trialID = "TimeTrial";
    public bool debugLogging;

    public override string CustomInspectorName() => $"Stop Time Trial \"{trialID}\"";

    public override void StartAction()
    {
        string? running = TimeTrialManager.RunningTrialID;
        if (!TimeTrialManager.StopTrial(trialID, out float elapsed, out bool isNewBest))
        {
            if (debugLogging)
                Log.Warning($"[AS_StopTimeTrial] '{trialID}' was reached but is not the currently running trial (currently running: "
                    + $"'{running ?? "none"}') - ignoring.");
            return;
        }
        float best = TimeTrialManager.GetBestTime(trialID);
        string time = TimeTrialManager.FormatTime(elapsed), about = $"TimeTrial_{trialID}_";
        ActionVariables.Set(about + "LastElapsed", elapsed);
        ActionVariables.Set(about + "LastElapsedFormatted", time);
        ActionVariables.Set(about + "IsNewBest", isNewBest);
        ActionVariables.Set(about + "Best", best);
        ActionVariables.Set(about + "BestFormatted", TimeTrialManager.FormatTime(best));
        if (debugLogging) Log.Info($"[AS_StopTimeTrial] '{trialID}' finished in {time}. New best: {isNewBest}.");
        EndAction();
    }
}

/// <summary>Holds while a race runs, or none.</summary>
[ForArchives]
public sealed class If_TimeTrial : ActionScriptIf
{
    public enum TrialCondition { AnyTrialRunning, SpecificTrialRunning, NoTrialRunning }

    public TrialCondition condition;
    public string trialID = "TimeTrial";
    public bool debugMessages;

    public override string CustomInspectorName() => condition switch
    {
        TrialCondition.NoTrialRunning => "If No Time Trial Is Running",
        TrialCondition.AnyTrialRunning => "If Any Time Trial Is Running",
        _ => $"If Time Trial \"{trialID}\" Is Running",
    };

    public override bool GetIfResult()
    {
        bool holds = condition switch
        {
            TrialCondition.AnyTrialRunning => TimeTrialManager.IsRunning,
            TrialCondition.SpecificTrialRunning => TimeTrialManager.RunningTrialID == trialID,
            TrialCondition.NoTrialRunning => !TimeTrialManager.IsRunning,
            _ => false,
        };
        if (debugMessages)
            Log.Info($"If Time Trial result: {holds}. Condition: {condition}, trialID: {trialID}, currently running: "
                + $"'{TimeTrialManager.RunningTrialID ?? "none"}'.");
        return holds;
    }
}
