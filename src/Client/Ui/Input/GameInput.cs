/*
 * Owns the action set as long as the singleton lives. Creation enables the Player map, starts the
 * tracking of the last used device and applies the key bindings; destruction disables both the
 * Player and the UI map.
 */
using Everglow.Core.Util;
using Everglow.Ui.Settings;

namespace Everglow.Ui.Input;

/// <summary>Holds what keys and buttons do, with the player's own choices.</summary>
public sealed partial class GameInput : Singleton<GameInput>
{
    public const string PlayerMapName = "Player", UIMapName = "UI";

    public ActionSet inputActions { get; } = new();

    protected override void OnCreated()
    {
        base.OnCreated();
        inputActions.Player.Enabled = true;
        LastUsedInputDevice.Init();
        KeyBindings.ApplyAll();
    }

    protected override void OnDestroyed()
    {
        (inputActions.Player.Enabled, inputActions.UI.Enabled) = (false, false);
        base.OnDestroyed();
    }
}
