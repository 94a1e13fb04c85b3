using System.Numerics;
using Everglow.Engine.Input;
using Everglow.Engine.Ui;

namespace Everglow.Input;

/// <summary>Decides whether the game takes input, and raises events for actions.</summary>
public static partial class InputManager
{
    static bool jumpBlockedUntilReleased;

    /// <summary>
    /// Raised for every action whose key went down (Released is false), and for a held skill whose key was released (true).
    /// </summary>
    public static Signal<(InputAction Action, bool Released)> ActionEvent { get; } = new();

    /// <summary>Raised in each frame before and after the action events.</summary>
    public static Signal Updating { get; } = new();
    public static Signal Updated { get; } = new();
    /// <summary>Whether there is a player who is alive, and nobody holds the keys.</summary>
    public static Func<bool> PlayerMayAct { get; set; } = static () => false;
    /// <summary>Whether a confirmation is open. The button that answers it also jumps.</summary>
    public static Func<bool> QuestionIsOpen { get; set; } = static () => false;

    /// <summary>The direction in which the player wants to walk, also while input is off.</summary>
    public static Vector2 MoveVector { get; set; }
    /// <summary>Whether the press on an entity in the world is still held.</summary>
    public static bool leftHeldDown { get; private set; }
    /// <summary>The finger that holds it; null for the mouse. Another one may steer meanwhile.</summary>
    static Finger? holder;

    public static void HoldDown(Finger? finger) => (leftHeldDown, holder) = (true, finger);
    public static bool LetsGoThisFrame => leftHeldDown && !(holder?.IsDown ?? Devices.Mouse.Left.IsDown);

    /// <summary>Whether a controller is choosing a skill now, so that its buttons do nothing else.</summary>
    [field: PerVisit] public static bool IsChoosingSkill { get; set; }
    public static bool ControllerHasSkills => IsChoosingSkill && LastUsedInputDevice.IsGamepad;

    /// <summary>The slot that is selected when the skill bar opens.</summary>
    public static int SelectedSkillSlot { get; set; }

    /// <summary>Whether a text field has the focus.</summary>
    public static bool IsTextInputFocused => TextInput.Active != null;

    /// <summary>Whether the player may act in the world.</summary>
    public static bool InputEnabled => PlayerMayAct()
        && !KeyBindings.IsListening && !IsTextInputFocused && GameInput.Instance is not { IsUIMapActive: true, IsPlayerMapActive: false };

    /// <summary>Whether a question is open, or the press that answered it is still held.</summary>
    public static bool JumpBlockedByConfirm => jumpBlockedUntilReleased || QuestionIsOpen();

    /// <summary>Runs before anything else in the frame reads the keys.</summary>
    public static void Update()
    {
        MoveVector = GameInput.Instance?.Move ?? default;
        jumpBlockedUntilReleased = QuestionIsOpen() || jumpBlockedUntilReleased && JumpPhysicallyHeld();
        Updating.Raise();
        if (LetsGoThisFrame) leftHeldDown = false;
        // A key may be released while a window has the input.
        foreach (var skill in spells)
            if (AnyKey(skill, static key => key.CameUp)) HandleKeyDownMap(skill, false);
        foreach (var action in map.Keys)
            if (action != InputAction.Cancel && WentDown(action)) ActionEvent.Raise((action, false));
        Updated.Raise();
    }

    /// <summary>Escape reaches the world only when nothing that is open has heard it.</summary>
    public static void LateUpdate()
    {
        if (GetActionKeyDown(InputAction.Cancel)) ActionEvent.Raise((InputAction.Cancel, false));
    }
}
