using System.Numerics;
using Everglow.Engine.Input;

namespace Everglow.Ui.Input;

/// <summary>Switches between playing and using windows, and says what was pressed in this frame.</summary>
public sealed partial class GameInput
{
    const float GraceTime = 0.5f;

    float uiModeGraceUntil;

    public bool Ready => IsRunning;
    public bool IsUIMapActive => inputActions.UI.Enabled;
    public bool IsPlayerMapActive => inputActions.Player.Enabled;

    /// <summary>Where the player wants to walk; no longer than 1.</summary>
    public Vector2 Move => inputActions.Player.Get("Move")?.Value ?? default;
    public bool JumpPressedThisFrame => WentDown(inputActions.Player, "Jump");
    public bool JumpHeld => inputActions.Player.Get("Jump") is { IsDown: true };
    public bool MenuNavLeftPressedThisFrame => WentDown(inputActions.Player, "MenuNavLeft");
    public bool MenuNavRightPressedThisFrame => WentDown(inputActions.Player, "MenuNavRight");
    public bool OpenCharacterPressedThisFrame => !InputManager.IsTextInputFocused && WentDown(inputActions.Player, "OpenCharacter");
    public bool PausePressedThisFrame => !InputManager.IsTextInputFocused && WentDown(inputActions.Player, "Pause");
    public bool UINavigateLeftPressedThisFrame => WentDown(inputActions.UI, "NavLeft");
    public bool UINavigateRightPressedThisFrame => WentDown(inputActions.UI, "NavRight");
    public bool UISubmitPressedThisFrame => WentDown(inputActions.UI, "Submit");
    public bool UICancelPressedThisFrame => WentDown(inputActions.UI, "Cancel");
    public bool UITabPrevPressedThisFrame => WentDown(inputActions.UI, "TabPrev");
    public bool UITabNextPressedThisFrame => WentDown(inputActions.UI, "TabNext");
    public bool UIListUpPressedThisFrame => WentDown(inputActions.UI, "ListUp");
    public bool UIListDownPressedThisFrame => WentDown(inputActions.UI, "ListDown");
    public bool UIFocusLeftPressedThisFrame => WentDown(inputActions.UI, "FocusLeft");
    public bool UIFocusRightPressedThisFrame => WentDown(inputActions.UI, "FocusRight");
    public bool UIStickDownPressedThisFrame => WentDown(inputActions.UI, "StickDown");

    static bool WentDown(ActionMap map, string action) => map.Get(action) is { WentDown: true };

    /// <summary>Whether a button of a player's action went down, also while windows have the controller.</summary>
    public bool PlayerActionPressedThisFrame(string name) => inputActions.Player.Get(name)?.AnyControlWentDown() ?? false;

    public void EnablePlayerMap() => Switch(true, false);

    public void EnableUIMap()
    {
        Switch(false, true);
        RefreshUIGrace();
        Entity.mainPlayer?.StopWalking();
    }

    /// <summary>For the time of a question.</summary>
    public void EnablePlayerAndUIMaps()
    {
        Switch(true, true);
        RefreshUIGrace();
    }

    /// <summary>Gives windows some time to appear before the player has control again.</summary>
    public void RefreshUIGrace() => uiModeGraceUntil = Clock.Unscaled + GraceTime;

    void Switch(bool player, bool ui) => (inputActions.Player.Enabled, inputActions.UI.Enabled) = (player, ui);
}
