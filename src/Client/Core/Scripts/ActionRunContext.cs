namespace Everglow.Core;

/// <summary>How far one run of a script has come.</summary>
public sealed class ActionRunContext
{
    readonly record struct IfBlock(bool ParentIsRunning, bool CurrentBranchIsRunning);

    readonly List<IfBlock> ifBlocks = [];

    /// <summary>Ends the run before its next step.</summary>
    public bool stopRequested;
    /// <summary>Whether steps run, or are passed over because of a condition.</summary>
    public bool continueRunningActions { get; private set; } = true;

    /// <summary>Follows conditions and their marks.</summary>
    /// <returns>Whether the step was one of them.</returns>
    public bool ProcessConditionalAction(ActionScript step)
    {
        switch (step)
        {
            case ActionScriptIf condition:
                bool around = continueRunningActions;
                continueRunningActions = around && condition.GetIfResult();
                ifBlocks.Add(new(around, continueRunningActions));
                return true;
            case ELSE when ifBlocks is [.., var open]:
                continueRunningActions = open.ParentIsRunning && !open.CurrentBranchIsRunning;
                ifBlocks[^1] = open with { CurrentBranchIsRunning = continueRunningActions };
                return true;
            case ELSE:
                continueRunningActions = !continueRunningActions;
                return true;
            case ENDIF when ifBlocks is [.., var closed]:
                ifBlocks.RemoveAt(ifBlocks.Count - 1);
                continueRunningActions = ifBlocks is [.., var next] ? next.CurrentBranchIsRunning : closed.ParentIsRunning;
                return true;
            case ENDIF:
                continueRunningActions = true;
                return true;
            default: return false;
        }
    }
}
