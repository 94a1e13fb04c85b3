/*
 * Rewrites the label in each frame while the panel is shown: why input is open or closed, the
 * active maps, the last device and the latest actions. Actions come in two ways, through OnAction
 * from InputManager's event and through AddPressed, which polls the Player and UI maps; both end
 * in Remember. While the panel is hidden, nothing is remembered and only the switching keys are
 * watched.
 */
using System.Text;
using Everglow.Engine.Input;
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Input;

namespace Everglow.Staff;

/// <summary>Shows which part of the game has the input, and the latest actions. Control and F8 switch it on and off.</summary>
[RunOrder(-500)]                                   // before anybody takes a press
public sealed class InputMonitor : Component
{
    const int Remembered = 6;

    [Required] public SceneObject Panel = null!;
    [Required] public TextLabel Label = null!;

    readonly Queue<string> done = [];
    readonly StringBuilder text = new();

    protected override void OnEnabled() => Hear(InputManager.ActionEvent, OnAction);

    void OnAction((InputAction Action, bool Released) it)
    {
        if (Panel.IsActive) Remember(it.Released ? $"{it.Action} up" : it.Action.ToString());
    }

    protected override void OnUpdate()
    {
        // Stands before the check of the panel, as the keys could not bring a hidden one back
        // otherwise.
        if (InputManager.CtrlHeld && InputManager.KeyPressedThisFrame(Key.F8)) Panel.IsActive = !Panel.IsActive;
        if (!Panel.IsActive || GameInput.Instance is not { } input) return;
        AddPressed(input.inputActions.Player);
        AddPressed(input.inputActions.UI);
        text.Clear();
        text.Append("Input: ").Append(Gate(input));
        text.Append("\nMaps: ").Append(input.IsPlayerMapActive ? "Player " : "").Append(input.IsUIMapActive ? "UI" : "");
        text.Append("\nDevice: ").Append(LastUsedInputDevice.Current);
        if (Devices.Gamepad is { } pad) text.Append(" (").Append(pad.Model).Append(')');
        foreach (string it in done) text.Append('\n').Append(it);
        Label.Text = text.ToString();
    }

    void AddPressed(ActionMap map)
    {
        foreach (var action in map.Actions)
            if (action.WentDown) Remember($"{map.Name}/{action.Name}");
    }

    /// <summary>
    /// Drops the oldest entry before adding a seventh, so the panel lists the latest six from old
    /// to new.
    /// </summary>
    void Remember(string what)
    {
        if (done.Count == Remembered) done.Dequeue();
        done.Enqueue(what);
    }

    /// <summary>
    /// The first reason that fits wins, so a dead player hides the fact that a text field has the
    /// focus. The test for null must stay ahead of the one that reads the player's state.
    /// </summary>
    static string Gate(GameInput input) =>
        InputManager.InputEnabled ? "open"
        : Entity.mainPlayer == null ? "nobody plays"
        : Entity.mainPlayer.currentState == Entity.State.Dead ? "the player is dead"
        : KeyBindings.IsListening ? "a key is being chosen"
        : InputManager.IsTextInputFocused ? "a text field"
        : input is { IsUIMapActive: true, IsPlayerMapActive: false } ? "a window has it"
        : "switched off";
}
