using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Platform;

namespace Everglow.Input;

/// <summary>Finds the icons for the buttons of the controller in use.</summary>
public sealed class GamepadIconResolver
{
    static GamepadConsole chosen;

    public GamepadIconSet? xbox, playStation, nintendoSwitch, steamDeck, generic;

    public static Signal ActiveSetChanged { get; } = new();

    /// <summary>The player's choice; Auto detects the controller.</summary>
    public static GamepadConsole Override
    {
        get => chosen;
        set
        {
            if (value == chosen) return;
            chosen = value;
            ActiveSetChanged.Raise();
        }
    }

    public static bool IsSteamDeck { get; } = Environment.GetEnvironmentVariable("SteamDeck") == "1"
        || Desktop.Model.Contains("jupiter", StringComparison.OrdinalIgnoreCase) || Desktop.Model.Contains("galileo", StringComparison.OrdinalIgnoreCase);

    public static GamepadConsole ActiveConsole => chosen != GamepadConsole.Auto ? chosen : Devices.Gamepad?.Family switch
    {
        GamepadFamily.PlayStation => GamepadConsole.PlayStation,
        GamepadFamily.Switch => GamepadConsole.NintendoSwitch,
        GamepadFamily.Xbox => IsSteamDeck ? GamepadConsole.SteamDeck : GamepadConsole.Xbox,
        _ => GamepadConsole.Auto,
    };

    public GamepadIconSet? GetActiveSet() => ActiveConsole switch
    {
        GamepadConsole.Xbox => xbox,
        GamepadConsole.PlayStation => playStation,
        GamepadConsole.NintendoSwitch => nintendoSwitch,
        GamepadConsole.SteamDeck => steamDeck,
        _ => null,
    } ?? generic ?? xbox;

    public Sprite? GetSprite(string controlName) => GetActiveSet()?.GetSprite(controlName);
}
