/*
 * Runs the options window from its creation until it is destroyed. On creation it hides the rows
 * that do not suit the device, opens the first tab, and fills the server section and the
 * dropdowns. While enabled it listens to the settings and the screen size, so that changes made
 * elsewhere reach its controls, and it renews the server time once a second. Logout, server change
 * and reset pass through Ask, which runs them only after a Yes and then gives the controller's
 * highlight back.
 */
using Everglow.Engine.Platform;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Hud;
using Everglow.Input;
using Everglow.Settings;
using Everglow.Social;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Options;

/// <summary>The options window: shows the rows that apply to this device, and asks before changes that are hard to undo.</summary>
public sealed partial class UIOptionsManager : Component
{
    const int DefaultTabIndex = 0;
    const string logoutMessage = "Are you sure you want to log out?";
    const string changeServerMessage = "Go to server select?";
    const string resetDefaultsMessage = "Reset everything to default values?";

    /// <summary>
    /// Static, so that it outlasts the window: opening the options again does not repeat the
    /// warning.
    /// </summary>
    static bool s_steamDeckKeyboardWarned;

    public UIYourHero? yourHero;
    [Required] public SceneObject container_GFX = null!, fpsLimitListElement = null!;
    /// <summary>
    /// These may be left unset, because Show passes over a missing object.
    /// </summary>
    public SceneObject? serverSectionHeader, performanceModeListElement, aaListElement;
    public SceneObject? screenModeOptionRow, vsyncOptionRow, performanceBasedFpsOptionRow, hdrOptionRow, postProcessingOptionRow;
    public SceneObject? screenSleepOptionRow, skillEffectsLimitRow, showJoystickOptionRow;
    public TextLabel? serverName, serverTime;
    /// <summary>Hidden before the game has started.</summary>
    public SceneObject?[] hideOnLogin = [];
    public CanvasGroup? optionsCanvasGroup;

    /// <summary>
    /// On the unscaled clock, in seconds; ShowServerTime moves it on.
    /// </summary>
    float nextServerTimeTick;
    /// <summary>
    /// Set by SetFrontEndMode, and read when a reset is confirmed, to leave the social settings out
    /// of it.
    /// </summary>
    bool isFrontEnd;

    /// <summary>
    /// The HUD's own answer comes first; the platform decides only while there is no HUD.
    /// </summary>
    static bool IsMobile => HUDManager.instance?.isMobile ?? Platform.IsMobile;
    static bool IsOnServer => !string.IsNullOrWhiteSpace(Game.serverName);

    protected override void OnCreated()
    {
        ShowRowsOfDevice();
        UIKeyBindingsList.Build(Object);
        // The pattern demands at least one tab, so index 0 exists when it is shown.
        if (yourHero is { Tabs.Length: > 0 }) yourHero.ShowTab(DefaultTabIndex);
        ShowServer();
        FillDropdowns();
        WarnOfSteamKeyboard();
    }

    void ShowRowsOfDevice()
    {
        bool isMobile = IsMobile;
        Show(container_GFX, !isMobile);
        Show(screenModeOptionRow, !isMobile);
        Show(vsyncOptionRow, !isMobile);
        Show(performanceModeListElement, isMobile);
        Show(performanceBasedFpsOptionRow, isMobile);
        Show(showJoystickOptionRow, isMobile);
    }

    static void Show(SceneObject? it, bool on)
    {
        // Covers null as well as objects already destroyed, so callers need not check.
        if (it.IsAlive()) it.IsActive = on;
    }

    void ShowServer()
    {
        if (serverName != null) serverName.Text = Game.serverName;
        ShowServerTime();
        // Without a server name there is nothing to show, and the rest takes the section away.
        if (IsOnServer) return;
        // Hides the label's parent, and with it whatever else that holds; a label without a parent
        // is hidden itself.
        Show((serverName?.Transform.Parent ?? serverName?.Transform)?.Object, false);
        Show(serverTime?.Transform.Parent?.Object, false);
        Show(serverSectionHeader, false);
    }

    void ShowServerTime()
    {
        // Twelve-hour clock: 15:04:05 is written as 03:04:05 followed by the culture's PM mark.
        if (serverTime != null && IsOnServer) serverTime.Text = ServerTime.Now.ToString("yyyy-MM-dd hh:mm:ss tt");
        // Moved on even when no time was written, or OnUpdate would come back here in each frame.
        // It counts from now, so a long pause causes one renewal and not a series of them.
        nextServerTimeTick = Clock.Unscaled + 1;
    }

    /// <summary>On a handheld whose controller sends key presses the game shows keys instead of buttons: explains why.</summary>
    static void WarnOfSteamKeyboard()
    {
        // A connected gamepad means that the controller already works as one. All these cases
        // return before the flag is set, so a window opened later can still give the warning.
        if (s_steamDeckKeyboardWarned || !GamepadIconResolver.IsSteamDeck || Engine.Input.Devices.Gamepad != null
            || UIManager.Instance == null)
            return;
        s_steamDeckKeyboardWarned = true;
        UIMessageBox.Show("Steam Deck Detected",
            "Your Steam controller layout is currently sending keyboard input, so gamepad button icons will not appear. "
            + "To see controller icons, open Steam's Controller Settings for this game and switch to a Gamepad layout.");
    }

    protected override void OnEnabled()
    {
        SetInteractable(true);
        Hear(SettingsManager.FPSLimitUpdated, RefreshDropdownValues);
        Hear(SettingsManager.VsyncUpdated, RefreshDropdownValues);
        Hear(SettingsManager.AntiAliasingUpdated, RefreshDropdownValues);
        Hear(SettingsManager.PerformanceModeUpdated, RefreshDropdownValues);
        Hear(SettingsManager.SkillEffectsLimitUpdated, RefreshDropdownValues);
        // These two signals go through RefreshToggles, which renews the post-processing toggle and
        // then the dropdowns too.
        Hear(SettingsManager.PostProcessingUpdated, RefreshToggles);
        Hear(SettingsManager.ShowOtherSkillsUpdated, RefreshToggles);
        Hear(SettingsManager.AllReset, RefreshDropdownValues);
        Hear(Screen.Resized, ShowDisplay);
    }

    protected override void OnUpdate()
    {
        if (Clock.Unscaled >= nextServerTimeTick) ShowServerTime();
    }

    void SetInteractable(bool on)
    {
        if (optionsCanvasGroup.IsAlive()) optionsCanvasGroup.Interactable = on;
    }

    /// <summary>
    /// The parameter only fits the signal; the new value is not used.
    /// </summary>
    void RefreshToggles(bool _)
    {
        postProcessingOptionRow?.GetBelow<UIOptionToggle>(true)?.Refresh();
        RefreshDropdownValues();
    }

    /// <summary>For the options window before the game has started.</summary>
    public void SetFrontEndMode()
    {
        // Has to be set before the player confirms a reset, since BravelyDefault reads it at that
        // moment.
        isFrontEnd = true;
        foreach (var it in hideOnLogin) Show(it, false);
        // In the game Cancel closes it as all windows.
        if (Object.Get<UIGamepadCancel>() is { } cancel) cancel.Enabled = true;
    }

    [Bindable]
    public void LogoutClicked() => Ask("Log Out", logoutMessage, () =>
    {
        Game.Instance?.Logout();
        CloseOptionsWindow();
    });

    [Bindable]
    public void ChangeServerClicked() => Ask("Server Select", changeServerMessage, () =>
    {
        Game.Instance?.ChangeServer();
        CloseOptionsWindow();
    });

    /// <summary>
    /// Resets only after a Yes. Social settings are included in the game but left alone in
    /// front-end mode. The open tab is refreshed afterwards, as its controls would otherwise keep
    /// the old values.
    /// </summary>
    [Bindable]
    public void BravelyDefault() => Ask("Reset Settings", resetDefaultsMessage, () =>
    {
        SettingsManager.ResetAllSettingsToDefault(alsoSocial: !isFrontEnd);
        if (yourHero.IsAlive()) yourHero.RefreshTab();
    });

    static void Ask(string title, string message, Action action)
    {
        // Read before the box opens, while the highlight is still on the control that was used.
        // Both answers hand it back; for Yes this comes after the action.
        var selected = UIOptionsGamepadNav.Active?.CurrentSelection;
        UIConfirmation.Ask(title, message, "Yes", () =>
        {
            action();
            RestoreNavSelection(selected);
        }, "No", () => RestoreNavSelection(selected));
    }

    /// <summary>Restores the highlighted control for players with a controller.</summary>
    public static void RestoreNavSelection(SceneObject? selected) => UIOptionsGamepadNav.Active?.FocusIfGamepad(selected);

    [Bindable] public void OpenFriendsList() => UIWindowManager.instance?.ShowFriendList(FriendListUI.Mode.Friends);
    [Bindable] public void OpenGuildsList() => UIWindowManager.instance?.ShowFriendList(FriendListUI.Mode.Guild);

    /// <summary>
    /// Does nothing without a login that has a name. The name is escaped to stay one piece of the
    /// path: "a b" becomes "a%20b".
    /// </summary>
    [Bindable]
    public void OpenCharacterPage()
    {
        if (ResponseLogin.MainLogin is { Username: { Length: > 0 } name })
            Desktop.Open($"{Main.AccountService}char/{Uri.EscapeDataString(name)}");
    }

    [Bindable]
    public void CloseOptionsWindow()
    {
        // A second call, for instance after a logout has closed the window, ends here.
        if (!Object.IsAlive()) return;
        Object.IsActive = false;
        Object.Destroy();
    }
}
