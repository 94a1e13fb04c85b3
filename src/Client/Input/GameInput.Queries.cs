using System.Numerics;
using Everglow.Engine.Input;

namespace Everglow.Input;

/// <summary>Which actions were pressed in this frame.</summary>
public sealed partial class GameInput
{
    const float MouseMoveThresholdSqr = 4, WheelThresholdSqr = 0.01f;

    readonly HashSet<string> unknownActions = [];
    HeldRepeat listUp, listDown;

    /// <summary>The direction in which the player wants to walk; its length is at most 1.</summary>
    public Vector2 Move => inputActions.Player.Get("Move")!.Value;
    public bool JumpPressedThisFrame => Player("Jump").WentDown;
    public bool JumpHeld => Player("Jump").IsDown;
    public bool ActivateSkillPressedThisFrame => Player("ActivateSkill").WentDown;
    public bool ActivateSkillReleasedThisFrame => Player("ActivateSkill").CameUp;
    public bool SkillSelectPrevPressedThisFrame => Player("SkillSelectPrev").WentDown;
    public bool SkillSelectNextPressedThisFrame => Player("SkillSelectNext").WentDown;
    public bool MenuNavLeftPressedThisFrame => Player("MenuNavLeft").WentDown;
    public bool MenuNavRightPressedThisFrame => Player("MenuNavRight").WentDown;
    public bool InteractPressedThisFrame => !InputManager.IsTextInputFocused && Player("Interact").WentDown;
    public bool OpenCharacterPressedThisFrame => !InputManager.IsTextInputFocused && Player("OpenCharacter").WentDown;
    public bool PausePressedThisFrame => !InputManager.IsTextInputFocused && Player("Pause").WentDown;

    public bool UINavigateLeftPressedThisFrame => UI("NavLeft").WentDown;
    public bool UINavigateRightPressedThisFrame => UI("NavRight").WentDown;
    public bool UINavUpPressedThisFrame => UI("NavUp").WentDown;
    public bool UISubmitPressedThisFrame => UI("Submit").WentDown;
    public bool UICancelPressedThisFrame => UI("Cancel").WentDown;
    public bool UITabPrevPressedThisFrame => UI("TabPrev").WentDown;
    public bool UITabNextPressedThisFrame => UI("TabNext").WentDown;
    public bool UIListUpPressedThisFrame => UI("ListUp").WentDown;
    public bool UIListDownPressedThisFrame => UI("ListDown").WentDown;
    public bool UIFocusLeftPressedThisFrame => UI("FocusLeft").WentDown;
    public bool UIFocusRightPressedThisFrame => UI("FocusRight").WentDown;
    public bool UIStickDownPressedThisFrame => UI("StickDown").WentDown;
    public bool UIWestPressedThisFrame => UI("West").WentDown;

    /// <summary>True on the press, and repeatedly while it is held.</summary>
    public bool UIListUpRepeatThisFrame => UIListUpPressedThisFrame || listUp.IsStep;
    public bool UIListDownRepeatThisFrame => UIListDownPressedThisFrame || listDown.IsStep;

    BoundAction Player(string action) => inputActions.Player.Get(action)!;
    BoundAction UI(string action) => inputActions.UI.Get(action)!;

    // These read the keys and buttons directly, so they also work while the other action map is active.

    public bool UICancelControlPressedThisFrame() => !InputManager.IsTextInputFocused && UI("Cancel").AnyControlWentDown();
    public bool UICancelKeyboardPressedThisFrame() => !InputManager.IsTextInputFocused && UI("Cancel").AnyControlWentDown("Keyboard");
    public bool UISubmitGamepadPressedThisFrame() => GamepadActionPressed(UI("Submit"));
    public bool QuestTrackerControlPressedThisFrame() => !DialogIsOpen() && !InputManager.IsTextInputFocused && Player("QuestTracker").AnyControlWentDown();
    public static bool GamepadActionPressed(BoundAction action) => action.AnyControlWentDown("Gamepad");

    /// <summary>Whether a key or button of a player's action went down, also while windows have control, but not while a question is open.</summary>
    public bool PlayerActionPressedThisFrame(string name)
    {
        if (DialogIsOpen()) return false;
        if (inputActions.Player.Get(name) is { } action) return action.AnyControlWentDown();
        if (name != "" && unknownActions.Add(name)) Log.Warning($"GameInput: Player map has no action named '{name}' - that shortcut will not fire.");
        return false;
    }

    public static bool MouseOrKeyboardActiveThisFrame()
    {
        var mouse = Devices.Mouse;
        return Devices.Keyboard.AnyWentDown || mouse.Left.WentDown || mouse.Right.WentDown || mouse.Middle.WentDown
            || mouse.Wheel.LengthSquared() > WheelThresholdSqr || mouse.Delta.LengthSquared() > MouseMoveThresholdSqr;
    }

    void TickRepeats()
    {
        listUp.Tick(UI("ListUp").IsDown, Clock.Unscaled, listRepeatDelay, listRepeatInterval);
        listDown.Tick(UI("ListDown").IsDown, Clock.Unscaled, listRepeatDelay, listRepeatInterval);
    }
}
