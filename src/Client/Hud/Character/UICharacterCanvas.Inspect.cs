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
    public static void InspectOtherPlayer(Player player)
    {
        wanted = player;
        if (!PendingRequests.IsPending(RequestInspectPlayer.Command)) Ask(player);
    }

    static void Ask(Player player) => PendingRequests.Send(new RequestInspectPlayer(player.ID), answer =>
    {
        if (wanted != null && wanted != player) Ask(wanted);
        else if (answer is not ResponseInspectPlayer seen)
        {
            // A refusal stands in the chat.
            if (answer != null || wanted != player) return;
            wanted = null;
            PendingRequests.Unanswered.Raise(PendingRequests.TryAgain);
        }
        else if (GameWindows.Find<UICharacterCanvas>() is { } sheet && sheet.myPlayer == player)
            sheet.Update(player, new(seen.items ?? []));
        else if (wanted == player) Open(player, new(seen.items ?? []));
    }, hearsLate: true);

    /// <summary>Somebody else may change his clothes or his class while one looks at him.</summary>
    void LookAgain(Player player)
    {
        if (player != myPlayer || IsOwn || PendingRequests.IsPending(RequestInspectPlayer.Command)) return;
        wanted = null;                          // the server has refused to show him
        Ask(player);
    }

    void Update(Player player, Inventory worn)
    {
        wanted = null;
        Show(player, worn);
        figure.Show(player);
    }

    static void Open(Player player, Inventory worn)
    {
        var before = GameWindows.Find<UICharacterCanvas>();
        UIMiniMenu.OpenYourHeroStat();
        if (GameWindows.Find<UICharacterCanvas>() is { } sheet && sheet != before) sheet.Show(player, worn);
    }
}
