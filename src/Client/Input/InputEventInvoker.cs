using Everglow.Engine.Input;
using Everglow.Engine.Ui;

namespace Everglow.Input;

/// <summary>When an action counts: as soon as it begins, or once it is pressed far enough. For a key both are the same.</summary>
public enum InputTriggerPhase { Started, Performed }

/// <summary>
/// Runs the calls set in its template when an action begins, or once it is pressed far enough. The press stays with whoever else
/// it is for, so that no map can take the player's keys.
/// </summary>
[ForArchives]
public sealed class InputEventInvoker : Component
{
    /// <summary>The action with its map: "Player/QuestTracker".</summary>
    public string inputAction = "";
    public InputTriggerPhase triggerPhase = InputTriggerPhase.Performed;

    BoundAction? action;

    public Signal onInputTriggered { get; } = new();

    protected override void OnEnabled()
    {
        action = ActionSet.Find(inputAction);
        if (action == null) Log.Error($"{Object.Name} is missing inputActionPhone");
        else (triggerPhase == InputTriggerPhase.Started ? action.Started : action.Performed).Add(OnInputTriggered);
        if (action is { Map.Enabled: false }) Log.Warning($"{Object.Name} waits for {inputAction}, which is switched off now");
    }

    protected override void OnDisabled()
    {
        action?.Started.Remove(OnInputTriggered);
        action?.Performed.Remove(OnInputTriggered);
    }

    void OnInputTriggered()
    {
        if (!InputManager.IsTextInputFocused && IsInteractable()) onInputTriggered.Raise();
    }

    /// <summary>Whether no canvas group above it is disabled.</summary>
    public bool IsInteractable()
    {
        for (var at = Transform; at != null; at = at.Parent)
            if (at is UiRect { Group: { } group })
            {
                if (!group.Interactable) return false;
                if (group.IgnoreParents) return true;
            }
        return true;
    }
}
