using System.Numerics;
using Everglow.Engine.Input;

namespace Everglow.Input;

/// <summary>
/// Which actions were pressed in this frame. One press does one thing: whoever asks and gets true has the press, and later listeners
/// get false. So ask last, after all other conditions.
/// </summary>
public sealed partial class GameInput
{
    const float MouseMoveThresholdSqr = 4, WheelThresholdSqr = 0.01f;

    readonly HashSet<string> unknownActions = [];
    HeldRepeat listUp, listDown;

    /// <summary>The direction in which the player wants to walk; its length is at most 1.</summary>
    public Vector2 Move => inputActions.Player.Get("Move")!.Value;
    public bool JumpPressedThisFrame() => Player("Jump").Take();
    public bool JumpHeld => Player("Jump").IsDown;
    public bool ActivateSkillPressedThisFrame() => Player("ActivateSkill").Take();
    public bool ActivateSkillReleasedThisFrame => Player("ActivateSkill").CameUp;
    public bool SkillSelectPrevPressedThisFrame() => Player("SkillSelectPrev").Take();
    public bool SkillSelectNextPressedThisFrame() => Player("SkillSelectNext").Take();
    public bool MenuNavLeftPressedThisFrame() => Player("MenuNavLeft").Take();
    public bool MenuNavRightPressedThisFrame() => Player("MenuNavRight").Take();
    public bool InteractPressedThisFrame() => !InputManager.IsTextInputFocused && Player("Interact").Take();
    public bool OpenCharacterPressedThisFrame() => !InputManager.IsTextInputFocused && Player("OpenCharacter").Take();
    public bool PausePressedThisFrame() => !InputManager.IsTextInputFocused && Player("Pause").Take();

    public bool UINavigateLeftPressedThisFrame() => UI("NavLeft").Take();
    public bool UINavigateRightPressedThisFrame() => UI("NavRight").Take();
    public bool UINavUpPressedThisFrame() => UI("NavUp").Take();
    public bool UISubmitPressedThisFrame() => UI("Submit").Take();
    public bool UISubmitHeld => UI("Submit").HoldsControls();
    public bool UICancelPressedThisFrame() => UI("Cancel").Take();
    public bool UITabPrevPressedThisFrame() => UI("TabPrev").Take();
    public bool UITabNextPressedThisFrame() => UI("TabNext").Take();
    public bool UIListUpPressedThisFrame() => UI("ListUp").Take();
    public bool UIListDownPressedThisFrame() => UI("ListDown").Take();
    public bool UIFocusLeftPressedThisFrame() => UI("FocusLeft").Take();
    public bool UIFocusRightPressedThisFrame() => UI("FocusRight").Take();
    public bool UIStickDownPressedThisFrame() => UI("StickDown").Take();
    public bool UIWestPressedThisFrame() => UI("West").Take();

    /// <summary>True on the press, and repeatedly while it is held.</summary>
    public bool UIListUpRepeatThisFrame() => UIListUpPressedThisFrame() || listUp.IsStep;
    public bool UIListDownRepeatThisFrame() => UIListDownPressedThisFrame() || listDown.IsStep;

    BoundAction Player(string action) => inputActions.Player.Get(action)!;
    BoundAction UI(string action) => inputActions.UI.Get(action)!;

    // These read the keys and buttons directly, so they also work while the other action map is active.

    public bool UICancelControlPressedThisFrame() => !InputManager.IsTextInputFocused && UI("Cancel").TakeControls();
    /// <summary>Also while the player types.</summary>
    public bool UICancelGamepadPressedThisFrame() => GamepadActionPressed(UI("Cancel"));
    public bool UICancelKeyboardPressedThisFrame() => !InputManager.IsTextInputFocused && UI("Cancel").TakeControls("Keyboard");
    public bool UISubmitGamepadPressedThisFrame() => GamepadActionPressed(UI("Submit"));
    /// <summary>Whether the player wants a story to go on: with Enter, the space bar or the controller.</summary>
    public bool GoOnPressedThisFrame() => UI("Submit").TakeControls() || InputManager.KeyPressedThisFrame(Key.Space);
    /// <summary>Whether he wants to read again what came before.</summary>
    public bool GoBackPressedThisFrame() => UI("TabPrev").TakeControls();
    public bool QuestTrackerControlPressedThisFrame() =>
        !DialogIsOpen() && !InputManager.IsTextInputFocused && Player("QuestTracker").TakeControls();
    public static bool GamepadActionPressed(BoundAction action) => action.TakeControls("Gamepad");

    /// <summary>
    /// Whether a key or button of a player's action went down, also while windows have control, but not while a question is open.
    /// </summary>
    public bool PlayerActionPressedThisFrame(string name)
    {
        if (DialogIsOpen()) return false;
        if (inputActions.Player.Get(name) is { } action) return action.TakeControls();
        if (name != "" && unknownActions.Add(name))
            Log.Warning($"GameInput: Player map has no action named '{name}' - that shortcut will not fire.");
        return false;
    }

    public static bool MouseOrKeyboardActiveThisFrame()
    {
        var mouse = Devices.Mouse;
        return Devices.Keyboard.AnyWentDown || mouse.Left.WentDown || mouse.Right.WentDown || mouse.Middle.WentDown
            || mouse.Wheel.LengthSquared() > WheelThresholdSqr || mouse.Delta.LengthSquared() > MouseMoveThresholdSqr;
    }

    void TickListRepeat()
    {
        listUp.Tick(UI("ListUp").IsDown, Clock.Unscaled, listRepeatDelay, listRepeatInterval);
        listDown.Tick(UI("ListDown").IsDown, Clock.Unscaled, listRepeatDelay, listRepeatInterval);
    }
}
