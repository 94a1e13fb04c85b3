using Everglow.Engine.Input;

namespace Everglow.Input;

/// <summary>Holds the action maps, and switches between that of the player and that of the windows.</summary>
public sealed partial class GameInput : Singleton<GameInput>
{
    public const string PlayerMapName = "Player", UIMapName = "UI";
    const float GraceTime = 0.5f;

    /// <summary>The delay until a held direction moves through a list by itself, and the time between two steps, in seconds.</summary>
    public float listRepeatDelay = 0.4f, listRepeatInterval = 0.12f;

    static readonly Key[] leadingKeys =
        [Key.UpArrow, Key.DownArrow, Key.LeftArrow, Key.RightArrow, Key.PageUp, Key.PageDown, Key.Home, Key.End, Key.Insert];
    /// <summary>These also open the chat and jump, so they are for windows only after one of the others.</summary>
    static readonly Key[] pressingKeys = [Key.Enter, Key.Space];

    static readonly string[] cross = ["dpad/up", "dpad/down", "dpad/left", "dpad/right"];

    float uiModeGraceUntil;

    public ActionSet inputActions { get; } = new();
    public bool Ready => IsRunning;
    public bool IsUIMapActive => inputActions.UI.Enabled;
    public bool IsPlayerMapActive => inputActions.Player.Enabled;

    /// <summary>Raised when windows take the input from the player.</summary>
    public static Signal LeftToWindows { get; } = new();
    /// <summary>Raised in each frame in which no question, key binding or press of Cancel takes the input first.</summary>
    public static Signal<GameInput> Steering { get; } = new();
    /// <summary>Whether something covers the whole game, or the player's own panel is open.</summary>
    public static Func<bool> GameIsCovered { get; set; } = static () => false;
    public static Func<bool> PanelIsOpen { get; set; } = static () => false;
    /// <summary>Whether a question, a message or a form waits for the player.</summary>
    public static Func<bool> DialogIsOpen { get; set; } = static () => false;

    /// <summary>Whether a window was requested just now, and may still appear.</summary>
    public bool AwaitsWindows => Clock.Unscaled <= uiModeGraceUntil;

    /// <summary>Whether the arrow keys lead through windows, as a controller does.</summary>
    public bool IsLedByKeys
    {
        get;
        private set
        {
            if (field == value) return;
            field = value;
            LedByKeysChanged.Raise();
        }
    }

    public static Signal LedByKeysChanged { get; } = new();

    /// <summary>Whether a controller or the arrow keys lead through windows, which then show what is selected.</summary>
    public static bool LeadsWindows => LastUsedInputDevice.IsGamepad || Instance is { IsLedByKeys: true };

    /// <summary>Whether a key for windows went down.</summary>
    public bool LeadingKeyWentDown =>
        !InputManager.IsTextInputFocused && (AnyWentDown(leadingKeys) || IsLedByKeys && AnyWentDown(pressingKeys));

    /// <summary>Whether a controller's cross went down, which leads through windows too.</summary>
    public static bool CrossWentDown => Devices.Gamepad != null && Array.Exists(cross, static button => Devices.Gamepad[button].WentDown);

    static bool AnyWentDown(Key[] keys) => Array.Exists(keys, static key => Devices.Keyboard[key].WentDown);

    protected override void OnCreated()
    {
        base.OnCreated();
        LastUsedInputDevice.Init();
        KeyBindings.ApplyAll();
    }

    protected override void OnEnabled() => EnablePlayerMap();
    protected override void OnDisabled() => (inputActions.Player.Enabled, inputActions.UI.Enabled) = (false, false);

    public void EnablePlayerMap()
    {
        IsLedByKeys = false;
        Switch(true, false);
    }

    public void EnableUIMap()
    {
        Switch(false, true);
        RefreshUIGrace();
        LeftToWindows.Raise();
    }

    /// <summary>For a window that has just opened and can be used with a controller.</summary>
    public void EnableUIMapForGamepad()
    {
        if (Devices.Gamepad != null && !IsUIMapActive) EnableUIMap();
    }

    /// <summary>For a window that keeps the controller until it is closed.</summary>
    public void KeepUIMap()
    {
        RefreshUIGrace();
        if (IsUIMapActive) return;
        EnableUIMap();
        inputActions.UI.CatchUp();
    }

    /// <summary>Lets the keyboard lead through windows as a controller does, until the player uses the mouse or another key.</summary>
    public void LeadByKeys()
    {
        IsLedByKeys = true;
        KeepUIMap();
    }

    /// <summary>For a window that holds the keys of all others, in each frame: keys and controllers lead through it alone.</summary>
    public void LeadThroughOneWindow()
    {
        if (LeadingKeyWentDown) LeadByKeys();
        else if (IsLedByKeys && MouseOrKeyboardActiveThisFrame()) EnablePlayerMap();
        else EnableUIMapForGamepad();
    }

    /// <summary>While a question is open.</summary>
    public void EnablePlayerAndUIMaps()
    {
        Switch(true, true);
        RefreshUIGrace();
    }

    /// <summary>Gives the input back after a question: to the window behind it, or to the player.</summary>
    public void ReturnFromDialog()
    {
        if (DialogIsOpen()) return;
        if (AnyWindowOpen()) EnableUIMap();
        else EnablePlayerMap();
    }

    /// <summary>Gives windows some time to appear before the player gets the input back.</summary>
    public void RefreshUIGrace() => uiModeGraceUntil = Clock.Unscaled + GraceTime;

    void Switch(bool player, bool ui)
    {
        if (Ready) (inputActions.Player.Enabled, inputActions.UI.Enabled) = (player, ui);
    }
}
