/*
 * Steps that hold a script up or let it go on later. AS_Delay gives its wait to the run through
 * ExecuteAction, whereas AS_Timer_WithEndAction and AS_Counter use the end action of their base
 * class, one after a time, the other at a count.
 */
namespace Everglow.Scripts;

/// <summary>Lets the run of its state wait.</summary>
[ForArchives]
public sealed class AS_Delay : ActionScript
{
    public float delayInSeconds = 1;
    public bool useRealTime;

    public override string CustomInspectorName() => $"Delay {delayInSeconds:0.##} seconds";

    /// <summary>
    /// Null means no wait, for zero and negative delays.
    /// </summary>
    public override IEnumerator<Wait>? ExecuteAction() => delayInSeconds > 0 ? Delay() : null;

    IEnumerator<Wait> Delay()
    {
        yield return useRealTime ? Wait.RealSeconds(delayInSeconds) : Wait.Seconds(delayInSeconds);
    }
}

/// <summary>Leads on after some time.</summary>
[ForArchives]
public sealed class AS_Timer_WithEndAction : ActionScriptWithEndActions
{
    public float minTimer = 1, maxTimer = 1;

    public override void StartAction()
    {
        (DelayTimerMin, DelayTimerMax, useDelay) = (minTimer, maxTimer, true);
        SafetyCheck();
        EndAction();
    }
}

/// <summary>Counts, and leads on when the count is reached.</summary>
[ForArchives]
public sealed class AS_Counter : ActionScriptWithEndActions
{
    public int count;
    public bool increaseOnStartAction = true;
    public int increaseAmount = 1;
    public bool useCondition = true;
    public If.CompareType compareType = If.CompareType.GreaterThanOrEqualTo;
    public int countTarget = 10;
    /// <summary>Whether its own state runs again when the count is reached.</summary>
    public bool doActionState;
    public bool onlyDoOnce = true;
    bool alreadyDone;

    public override string CustomInspectorName() => $"Counter {count}";

    public override void StartAction()
    {
        if (increaseOnStartAction) AddCount(increaseAmount);
    }

    [Bindable]
    public void AddCount(int amount)
    {
        if (alreadyDone) return;
        count += amount;
        // With the defaults the tenth call of 1 brings count to 10 and leads on; without
        // useCondition it only counts.
        if (!useCondition || !If.Compare(count, countTarget, compareType)) return;
        // Must precede the two calls below: StartActions can run this very step again, and
        // AddCount would then count and lead on once more.
        alreadyDone = onlyDoOnce;
        DoEndAction();
        if (doActionState) myActionState.OrNull()?.StartActions();
    }
}
