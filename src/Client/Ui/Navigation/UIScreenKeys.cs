using System.Numerics;
using Everglow.Engine.Input;
using Everglow.Engine.Ui;
using Everglow.Ui.Input;
using Everglow.Ui.Windows;

namespace Everglow.Ui.Navigation;

/// <summary>Before the game: arrow keys and a controller go over the controls of a screen, and Enter or the lower button presses the one that is selected.</summary>
public sealed class UIScreenKeys : Component
{
    readonly List<Control> candidates = [];
    int openedFrame;

    /// <summary>Whether nothing lies over this screen that the keys are meant for.</summary>
    public bool HasKeys => IsRunning && Clock.Frame != openedFrame && UIDefaultButton.Active?.Object == Object
        && !UIManager.IsAnyShown && UIOptionsGamepadNav.Active == null;

    protected override void OnEnabled() => openedFrame = Clock.Frame;

    protected override void OnUpdate()
    {
        if (!HasKeys || GameInput.Instance?.inputActions.UI is not { } actions) return;
        bool isTyping = TextInput.Active != null;
        if (Went("ListUp", Key.UpArrow)) Move(Vector2.UnitY);
        else if (Went("ListDown", Key.DownArrow)) Move(-Vector2.UnitY);
        else if (Went("NavLeft", isTyping ? Key.None : Key.LeftArrow) || Went("FocusLeft")) Move(-Vector2.UnitX);
        else if (Went("NavRight", isTyping ? Key.None : Key.RightArrow) || Went("FocusRight")) Move(Vector2.UnitX);
        else if (UiEvents.Selected is { IsActiveInScene: true } selected)
        {
            bool isEnter = InputManager.KeyPressedThisFrame(Key.Enter) || InputManager.KeyPressedThisFrame(Key.NumpadEnter);
            // Enter in a form means the form, not its switches.
            if (Went("Submit") || isEnter && selected.Get<Button>() != null) UiEvents.Send<ISubmit>(selected, new());
        }

        bool Went(string action, Key key = Key.None) =>
            actions.Get(action)!.AnyControlWentDown("Gamepad") || key != Key.None && InputManager.KeyPressedThisFrame(key);
    }

    void Move(Vector2 way)
    {
        candidates.Clear();
        Object.GetAllBelow(candidates);
        candidates.RemoveAll(static control => control is ScrollBar || !control.IsUsable);
        if (UiEvents.Selected?.Get<Control>() is not { IsUsable: true } from)
        {
            UIDefaultButton.Active?.SelectDefault();
            return;
        }
        if (UIGamepadNav.Nearest(candidates, from, way) is not { } next) return;
        UIDefaultButton.Select(next);
        next.Object.GetAbove<ScrollView>()?.Reveal(next.Transform as UiRect);
    }
}
