namespace Everglow.Scripts;

public enum BasicNumberComparisons { EQUAL, LESS, LESS_OR_EQUAL, MORE, MORE_OR_EQUAL }

/// <summary>Counts what other steps work on, as long as it exists. The number is its property "count".</summary>
[ForArchives]
public sealed class AS_Spawned_GameObject_List_Tracker : ActionScript
{
    public List<ActionScript?> SpawnActions = [];
    public BasicNumberComparisons ComparisonType;
    public int CompareTo;
    public List<SceneObject?> ObjectsTracked = [];
    int told = -1;

    /// <summary>Whether the number is as asked.</summary>
    [CodeOnly] public bool Condition { get; private set; }

    public override void StartAction() => isRunning = true;

    protected override void OnUpdate()
    {
        Condition = false;
        if (!isRunning) return;
        ObjectsTracked.RemoveAll(static it => !it.IsAlive());
        int count = ObjectsTracked.Count;
        if (count != told) SetProperty("count", told = count);
        foreach (var step in SpawnActions)
            if (step.OrNull()?.TargetOfAction is { } it && !ObjectsTracked.Contains(it)) ObjectsTracked.Add(it);
        Condition = ComparisonType switch
        {
            BasicNumberComparisons.EQUAL => count == CompareTo,
            BasicNumberComparisons.LESS => count < CompareTo,
            BasicNumberComparisons.LESS_OR_EQUAL => count <= CompareTo,
            BasicNumberComparisons.MORE => count > CompareTo,
            _ => count >= CompareTo,
        };
    }
}

/// <summary>Calls what the map has bound to it in every frame, depending on what a tracker has counted.</summary>
[ForArchives]
public sealed class AS_Check_GameObject_List_Tracker_Condition : ActionScript
{
    public AS_Spawned_GameObject_List_Tracker? Tracker;
    public Signal ConditionTrueEvents { get; } = new();
    public Signal ConditionFalseEvents { get; } = new();

    public override void StartAction() => isRunning = true;

    protected override void OnUpdate()
    {
        if (isRunning && Tracker.IsAlive()) (Tracker.Condition ? ConditionTrueEvents : ConditionFalseEvents).Raise();
    }
}
