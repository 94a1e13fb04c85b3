/*
 * Steps an integer setting through the controller types and shows the chosen name and a sample
 * button icon. The arrows, the bindable methods and Adjust all end in Cycle, which stores the new
 * number and then calls Refresh. Refresh only reads the setting, so it also serves when the
 * component is enabled and when all settings are reset. Until OnEnabled has found the setting,
 * both methods leave everything as it is.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Input;
using Everglow.Settings;

namespace Everglow.Options;

/// <summary>Chooses the controller whose button icons the game shows.</summary>
public sealed class ControllerTypeSelector : Component, IOptionAdjustable
{
    /// <summary>
    /// The setting's number is an index into this list and is also cast to GamepadConsole in
    /// Refresh, so the order here and the values there must agree.
    /// </summary>
    public static readonly IReadOnlyList<string> Names = ["Auto-Detect", "Xbox", "PlayStation", "Nintendo Switch", "Steam Deck"];

    public string pref = "ctl_controllerType";
    [Required] public TextLabel label = null!;
    public Button? leftArrow, rightArrow;
    public Image? previewIcon;
    public GamepadIconResolver? resolver;

    Setting<int>? setting;

    protected override void OnEnabled()
    {
        setting = Setting<int>.GetSettingByPref(pref);
        // Without a setting the arrows get no handlers, and the label keeps the text it had.
        if (setting == null)
        {
            Log.Error("ControllerTypeSelector: No setting found for " + pref);
            return;
        }
        leftArrow?.Clicked.Add(CycleLeft);
        rightArrow?.Clicked.Add(CycleRight);
        Hear(SettingsManager.AllReset, Refresh);
        Refresh();
    }

    protected override void OnDisabled()
    {
        leftArrow?.Clicked.Remove(CycleLeft);
        rightArrow?.Clicked.Remove(CycleRight);
    }

    [Bindable] public void CycleNext() => Cycle(1);
    [Bindable] public void CycleLeft() => Cycle(-1);
    [Bindable] public void CycleRight() => Cycle(1);
    public void Adjust(int sign) => Cycle(sign);

    void Cycle(int direction)
    {
        // The second remainder keeps the result from 0 to 4, as % keeps the sign in C#: from 0 to
        // the left, -1 % 5 + 5 is 4, and from 4 to the right, 5 % 5 is 0.
        setting?.Set(((setting + direction) % Names.Count + Names.Count) % Names.Count, true, true, true);
        Refresh();
    }

    void Refresh()
    {
        if (setting == null) return;
        label.Text = Names[setting];
        // The icon is optional; the label above is already up to date at this point.
        if (previewIcon == null || resolver == null) return;
        var set = (GamepadConsole)setting.value switch
        {
            GamepadConsole.Xbox => resolver.xbox,
            GamepadConsole.PlayStation => resolver.playStation,
            GamepadConsole.NintendoSwitch => resolver.nintendoSwitch,
            GamepadConsole.SteamDeck => resolver.steamDeck,
            _ => resolver.GetActiveSet(),
        };
        // A missing set or sprite gives null, and the next line then hides the image.
        previewIcon.Sprite = set?.buttonSouth;
        previewIcon.Enabled = previewIcon.Sprite != null;
    }
}
