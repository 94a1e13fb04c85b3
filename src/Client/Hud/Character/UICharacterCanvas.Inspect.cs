using Everglow.Entities;
using Everglow.Social;
using Everglow.Ui;

namespace Everglow.Hud;

// Looking at somebody else.
public sealed partial class UICharacterCanvas
{
    /// <summary>Whose sheet opens next. The server's answer names nobody, so only one player can be asked about at a time.</summary>
    [PerVisit] static Player? wanted;

    /// <summary>Opens the sheet of a player once the server has told what he wears.</summary>
    public static void Inspect(Player player)
    {
        wanted = player;
        if (!PendingRequests.IsPending(RequestInspectPlayer.Command)) Ask(player);
    }

    static void Ask(Player player) => PendingRequests.Send(new RequestInspectPlayer(player.ID), answer =>
    {
        if (wanted == player && answer != null) Open(player, new(answer.items ?? []));
        else if (wanted != null && wanted != player) Ask(wanted);
    });

    static void Open(Player player, Inventory worn)
    {
        var before = GameWindows.Find<UICharacterCanvas>();
        UIMiniMenu.OpenYourHeroStat();
        if (GameWindows.Find<UICharacterCanvas>() is { } sheet && sheet != before) sheet.Show(player, worn);
    }
}
