using Everglow.Engine.Input;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Ui;

/// <summary>A button that can refuse to be pressed by actions.</summary>
public interface IActionButton
{
    bool TakesActions { get; }
}

/// <summary>Lets an action press a button of the UI.</summary>
[ForArchives]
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
        // The controller may be unplugged, or a window may take the input, before the button is released.
        if (!IsHeld) LetGo();
        if (action is not { WentDown: true } || !targetButton.IsAlive() || !targetButton.IsActiveInScene || !IsHeard()) return;
        Note(holdMode ? "DOWN" : "fired", targetButton);
        action.Take();
        if (!holdMode)
        {
            UIGamepadNav.Press(targetButton);
            return;
        }
        UiEvents.Send<IPointerDown>(targetButton, pointer);
        held = targetButton;
        if (!action.IsDown) LetGo();
    }

    void LetGo()
    {
        if (held.IsAlive())
        {
            Note("UP", held);
            UiEvents.Send<IPointerUp>(held, pointer);
        }
        held = null;
    }

    void Note(string what, SceneObject target) =>
        Log.Info($"[InputActionButton] '{Object.Name}' {what} {action?.Name} -> {target.Name}");

    /// <summary>Whether nothing else takes the keys: a new key binding, a text field, or a dialog over this.</summary>
    bool IsHeard()
    {
        if (KeyBindings.IsListening || InputManager.IsTextInputFocused) return false;
        // Keys use skills directly; a controller's buttons do so only while the skill bar is open.
        if (targetButton?.Get<IActionButton>() is { TakesActions: false }) return false;
        if (Object.GetAbove<UIConfirmation>() is { } question) return question.ShortcutsArmed;
        return !UIManager.IsDialogOpen || Object.GetAbove<UIMessageBox>() != null;
    }

    protected override void OnDisabled() => LetGo();
}
