using Everglow.Settings;
using Everglow.Ui;

namespace Everglow.Social;

/// <summary>A question of another player.</summary>
static class Invitation
{
    /// <summary>After so many "No", each within so many seconds of the last one, only friends and the party can ask for as long.</summary>
    const int Enough = 3;
    const float Peace = 120;

    static float Now => Host.Current.Clock.Unscaled;

    [PerVisit] static int declined;
    [PerVisit] static float peaceUntil;

    /// <summary>Whether a player may ask nothing now.</summary>
    public static bool IsUnwanted(string? from) => SettingsManager.IsIgnoring(from)
        || declined >= Enough && Now < peaceUntil && FriendsList.getFriend(from) == null && !Party.IsPartyMember(from);

    /// <summary>Declines unseen what somebody asks who may not, or in words that the chat would not show.</summary>
    public static bool IsDeclined(string? from, Request decline, string words = "")
    {
        if (!IsUnwanted(from) && ChatFilter.BlockedReason(words) == null && !ChatFilter.IsRude(words)) return false;
        Send(decline);
        return true;
    }

    public static void Ask(string? from, string title, string question, string yes, Action onYes, string no, Request decline,
        string words = "", string? sound = null) =>
        UIConfirmation.Ask(title, question, yes, onYes, no, () => Decline(decline, UIConfirmation.IsAnswered), unexpected: true,
            sound: sound, isOver: () => IsDeclined(from, decline, words), other: ("Ignore player", () => FriendCommands.Ignore(from ?? "")));

    public static void Ask(string? from, string title, string question, string yes, Request<Response> accept, string no, Request decline,
        string words, string sound) => Ask(from, title, question, yes, () => Accept(accept), no, decline, words, sound);

    public static void Accept(Request<Response> yes)
    {
        // A second invitation may have come before anybody has answered to the first.
        if (!PendingRequests.Send(yes)) Send(yes);
    }

    /// <param name="wantsPeace">Whether the player has said no himself.</param>
    public static void Decline(Request no, bool wantsPeace = true)
    {
        Send(no);
        if (!wantsPeace) return;
        declined = Now < peaceUntil ? declined + 1 : 1;
        if (declined <= Enough) peaceUntil = Now + Peace;
        if (declined == Enough) ChatLines.Notice("For two minutes, only your friends and your party can ask you anything.");
        UIManager.LeaveAlone();
    }

    static void Send(Request answer) => Tellum.Instance?.sendRequest(answer);
}
