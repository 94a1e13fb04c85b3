/*
 * Picks the icon set that fits the controller and takes single icons from it. ActiveConsole puts
 * the player's setting before the family of the connected controller. GetActiveSet turns the
 * result into a set, which GetSprite asks for an icon by its binding name.
 */
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Settings;

namespace Everglow.Input;

/// <summary>Finds the icons for the buttons of the controller in use.</summary>
[ForArchives]
public sealed class GamepadIconResolver
{
    public GamepadIconSet? xbox, playStation, nintendoSwitch, steamDeck, generic;

    public static bool IsSteamDeck { get; } = Environment.GetEnvironmentVariable("SteamDeck") == "1"
        || Desktop.Model.Contains("jupiter", StringComparison.OrdinalIgnoreCase)
        || Desktop.Model.Contains("galileo", StringComparison.OrdinalIgnoreCase);

    /// <summary>What the player has chosen; Auto asks the controller.</summary>
    public static GamepadConsole ActiveConsole => (GamepadConsole)SettingsManager.ControllerType.value is not GamepadConsole.Auto
        and var chosen ? chosen : Devices.Gamepad?.Family switch
    {
        GamepadFamily.PlayStation => GamepadConsole.PlayStation,
        GamepadFamily.Switch => GamepadConsole.NintendoSwitch,
        GamepadFamily.Xbox => IsSteamDeck ? GamepadConsole.SteamDeck : GamepadConsole.Xbox,
        _ => GamepadConsole.Auto,
    };

    /// <summary>
    /// Auto, or a console whose set is null, falls back to generic, and to xbox if that is null
    /// too.
    /// </summary>
    public GamepadIconSet? GetActiveSet() => ActiveConsole switch
    {
        GamepadConsole.Xbox => xbox,
        GamepadConsole.PlayStation => playStation,
        GamepadConsole.NintendoSwitch => nintendoSwitch,
        GamepadConsole.SteamDeck => steamDeck,
        _ => null,
    } ?? generic ?? xbox;

    /// <summary>
    /// Only a whole set falls back; an icon missing from the active set stays null.
    /// </summary>
    public Sprite? GetSprite(string controlName) => GetActiveSet()?.GetSprite(controlName);
}
