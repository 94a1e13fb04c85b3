/*
 * Derives the console whose signs to show from the player's override or, when that is Auto, from
 * the family of the current controller.
 */
using Everglow.Engine.Input;

namespace Everglow.Ui.Input;

/// <summary>Knows which signs the buttons of the controller in use bear.</summary>
public sealed class GamepadIconResolver
{
    static GamepadConsole chosen;

    public static event Action? ActiveSetChanged;

    /// <summary>The player's own answer; Auto asks the controller.</summary>
    public static GamepadConsole Override
    {
        get => chosen;
        set
        {
            if (value == chosen) return;
            chosen = value;
            // Raised after the field is set, so handlers that read ActiveConsole get the new
            // choice.
            ActiveSetChanged?.Invoke();
        }
    }

    public static bool IsSteamDeck { get; } = Environment.GetEnvironmentVariable("SteamDeck") == "1";

    /// <summary>
    /// Without a controller, or with an unlisted family, the result is Auto, so callers must handle
    /// that value too.
    /// </summary>
    public static GamepadConsole ActiveConsole => chosen != GamepadConsole.Auto ? chosen : Devices.Gamepad?.Family switch
    {
        GamepadFamily.PlayStation => GamepadConsole.PlayStation,
        GamepadFamily.Switch => GamepadConsole.NintendoSwitch,
        GamepadFamily.Xbox => IsSteamDeck ? GamepadConsole.SteamDeck : GamepadConsole.Xbox,
        _ => GamepadConsole.Auto,
    };
}
