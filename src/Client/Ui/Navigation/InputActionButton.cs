using Everglow.Engine.Input;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Ui;

/// <summary>A button that does not always want to be pressed by actions.</summary>
public interface IActionButton
{
    bool TakesActions { get; }
}

/// <summary>Lets an action press a button of the interface.</summary>
public sealed class InputActionButton : Component
{
    /// <summary>The action with its map: "UI/Submit".</summary>
    public string actionReference = "";
    public SceneObject? targetButton;
    /// <summary>Whether the button stays pressed as long as the action does, instead of being clicked once.</summary>
    public bool holdMode;

    readonly PointerEvent pointer = new();
    BoundAction? action;
    SceneObject? held;

    public bool IsHeld => (action ??= ActionSet.Find(actionReference)) is { IsDown: true };

    protected override void OnUpdate()
    {
        // A controller may be unplugged, or a window may take it, before the player lets go.
        if (!IsHeld) LetGo();
        if (action is not { WentDown: true } || !targetButton.IsAlive() || !targetButton.IsActiveInScene || !IsHeard()) return;
        Log.Info($"[InputActionButton] '{Object.Name}' {(holdMode ? "DOWN" : "fired")} {action.Name} -> {targetButton.Name}");
        UiEvents.Send<IPointerDown>(targetButton, pointer);
        held = targetButton;
        if (holdMode && action.IsDown) return;
        LetGo();
        if (!holdMode) UiEvents.Send<IPointerClick>(targetButton, pointer);
    }

    void LetGo()
    {
        if (held.IsAlive()) UiEvents.Send<IPointerUp>(held, pointer);
        held = null;
    }

    /// <summary>Whether nobody else owns the keys: a binding that waits for one, a text field, or a dialog over this.</summary>
    bool IsHeard()
    {
        if (KeyBindings.IsListening || InputManager.IsTextInputFocused) return false;
        // Keys use skills by themselves; a controller's buttons do it only while it chooses among them.
        if (targetButton?.Get<IActionButton>() is { TakesActions: false }) return false;
        if (Object.GetAbove<UIConfirmation>() is { } question) return question.ShortcutsArmed;
        return !UIManager.IsDialogOpen || Object.GetAbove<UIMessageBox>() != null;
    }

    protected override void OnDisabled() => LetGo();
}
