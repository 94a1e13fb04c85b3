/*
 * Fills the account texts of the sheet: server name, gold, coins, experience and a sentence on
 * what other players may do. Refresh rewrites all of them in one go, when the component is enabled
 * and again on each MoneyUpdated event. The two bindable methods only hand the request to
 * UIOptionsManager.
 */
using System.Text;
using Everglow.Engine.Text;
using Everglow.Ui.Options;
using Everglow.Ui.Settings;

namespace Everglow.Hud;

/// <summary>What the account holds, what others may do, and the ways out.</summary>
public sealed class UICharacterSheet : Component
{
    /// <summary>
    /// Each name has to read on from "Others may ", and the order here is the order in the
    /// sentence.
    /// </summary>
    static readonly (string Name, Setting<bool> Setting)[] Permissions =
    [
        ("whisper to you", SettingsManager.CanGetWhispers), ("befriend you", SettingsManager.CanGetFriendRequests), ("invite you to a party", SettingsManager.CanGetPartyInvites),
        ("invite you to a guild", SettingsManager.CanGetGuildInvites), ("go to you", SettingsManager.IsGotoOn), ("challenge you", SettingsManager.CanGetPvPDuelRequests),
    ];

    [Required] public TextLabel ServerText = null!;
    [Required] public TextLabel GoldText = null!;
    [Required] public TextLabel CoinsText = null!;
    [Required] public TextLabel ExperienceText = null!;
    [Required] public TextLabel PermissionText = null!;

    protected override void OnEnabled()
    {
        Hear(PlayerInfo.MoneyUpdated, Refresh);
        Refresh();
    }


    void Refresh()
    {
        // Without player data the labels keep what they hold, until the next enabling or
        // MoneyUpdated.
        if (Entity.myPlayerData.Info is not { } info) return;
        ServerText.Text = Game.serverName;
        GoldText.Text = info.Gold.ToString("N0", CultureInfo.InvariantCulture);
        CoinsText.Text = info.Coins.ToString("N0", CultureInfo.InvariantCulture);
        ExperienceText.Text = string.Create(CultureInfo.InvariantCulture, $"{info.Exp:N0} / {info.ExpToLevel:N0}");
        string[] allowed = [.. Permissions.Where(permission => permission.Setting).Select(permission => permission.Name)];
        // With only whispers and duels allowed, this gives "Others may whisper to you, challenge
        // you."
        PermissionText.Text = allowed.Length == 0 ? "Nobody may disturb you." : new StringBuilder("Others may ").AppendJoin(", ", allowed).Append('.').ToString();
    }

    [Bindable] public void LogOut() => UIOptionsManager.AskToLogOut();
    [Bindable] public void ChangeServer() => UIOptionsManager.AskForServers();
}
