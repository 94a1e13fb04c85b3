/*
 * Conditions on the course of scripts and cutscenes. If_ActionState compares the manager's present
 * state when it is asked and subscribes to nothing, so a change of state does not restart it.
 * If_CutsceneJustPlayed works the other way: the end of a dialog sets a flag and restarts the
 * state, and the next check uses the flag up. If_Test answers with a fixed setting.
 */
using Everglow.Story;

namespace Everglow.Scripts;

/// <summary>Holds while a script is in one of its states.</summary>
[ForArchives]
public sealed class If_ActionState : ActionScriptIf
{
    public ActionState? IfActionStateIs;
    /// <summary>Without one it is the step's own manager.</summary>
    public ActionStateManager? optionalActionStateManager;
    public bool debugMessages;

    public override string CustomInspectorName() =>
        IfActionStateIs.IsAlive() ? $"If ActionState = \"{IfActionStateIs.Object.Name}\"" : "If ActionState Is NULL";

    public override bool GetIfResult()
    {
        // OrNull lets ?? pass over a manager that is set but no longer alive.
        var manager = optionalActionStateManager.OrNull() ?? myActionStateManager.OrNull();
        if (manager == null || !IfActionStateIs.IsAlive())
        {
            string trouble = manager == null ? "could not find an ActionStateManager" : "does not have an ActionState assigned";
            if (debugMessages) Log.Warning($"If_ActionState on '{Object.Name}' {trouble}.");
            return false;
        }
        // Compares scene objects and not components, since the manager keeps its present state as
        // an object.
        bool holds = manager.currentActionStateGameObject == IfActionStateIs.Object;
        if (debugMessages)
            Log.Info($"ActionState IF Result: {holds}\nRequired ActionState: "
                + $"{IfActionStateIs.Object.Name}\nCurrent ActionState: {manager.currentActionStateGameObject?.Name ?? "NULL"}");
        return holds;
    }
}

/// <summary>Holds once after a film has ended, and lets its state run again then.</summary>
[ForArchives]
public sealed class If_CutsceneJustPlayed : ActionScriptIf
{
    public int DialogCutsceneID = 1;
    public bool debugMessages;
    bool cutsceneJustPlayed;

    public override string CustomInspectorName() => $"If Dialog Cutscene #{DialogCutsceneID} Just Played";

    protected override void OnEnabled() => Hear(Cutscenes.DialogEnd, id =>
    {
        if (id != DialogCutsceneID) return;
        if (debugMessages) Log.Warning($"Dialog Cutscene #{DialogCutsceneID} ended. Restarting the ActionState.");
        // Must be set before the restart, or a check made during it would find false.
        cutsceneJustPlayed = true;
        RestartState();
    });

    public override bool GetIfResult()
    {
        // Reading clears the flag, so one end of the cutscene gives one true answer; a second
        // check is false until it ends again.
        bool holds = cutsceneJustPlayed;
        cutsceneJustPlayed = false;
        if (debugMessages)
            Log.Info(holds ? $"Dialog Cutscene #{DialogCutsceneID} just played. Continuing."
                : $"Dialog Cutscene #{DialogCutsceneID} has not just played.");
        return holds;
    }
}

/// <summary>Holds if the map says so.</summary>
[ForArchives]
public sealed class If_Test : ActionScriptIf
{
    public bool isTrue = true;

    public override string CustomInspectorName() => isTrue ? "IF = TRUE" : "IF = FALSE";
    public override bool GetIfResult() => isTrue;
}
