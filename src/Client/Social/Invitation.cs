using Everglow.Settings;
using Everglow.Ui;

namespace Everglow.Social;

/// <summary>A question of another player.</summary>
static class Invitation
{
    /// <summary>How long a "No" counts, in seconds.</summary>
    const float Peace = 120;

    /// <summary>After so many of them, somebody who still asks has to wait. Friends and the party may try more often.</summary>
    const int Enough = 2, EnoughForFriends = 4;

    /// <summary>Whoever declines so many players is then asked only by friends and the party.</summary>
    const int Crowd = 3;

    static float Now => Host.Current.Clock.Unscaled;

    [PerVisit] static readonly Dictionary<string, (int Times, float Until)> declined = new(StringComparer.OrdinalIgnoreCase);
    [PerVisit] static float onlyFriendsUntil;

    /// <summary>Whether a player may ask nothing now.</summary>
    public static bool IsUnwanted(string? from) => SettingsManager.IsIgnoring(from) || MustWait(from);

    static bool MustWait(string? from)
    {
        int times = declined.TryGetValue(from ?? "", out var no) && no.Until > Now ? no.Times : 0;
        if (times < Enough && onlyFriendsUntil <= Now) return false;
        return times >= EnoughForFriends || FriendsList.getFriend(from) == null && !Party.IsPartyMember(from);
    }

    /// <summary>Declines unseen what an ignored player asks, or somebody in words that the chat would not show.</summary>
    /// <remarks>Who has to wait gets no answer: the player has given none.</remarks>
    /// <returns>Whether the player need not see the question.</returns>
    public static bool IsDeclined(string? from, Request decline, string words = "")
    {
        if (SettingsManager.IsIgnoring(from) || ChatFilter.BlockedReason(words) != null || ChatFilter.IsRude(words)) Send(decline);
        else if (!MustWait(from)) return false;
        return true;
    }

    public static void Ask(string? from, string title, string question, string yes, Action onYes, string no, Request decline,
        string words = "", string? sound = null) =>
        UIConfirmation.Ask(title, question, yes, onYes, no, () => Decline(from, decline, UIConfirmation.IsAnswered), unexpected: true,
            sound: sound, isOver: () => IsDeclined(from, decline, words), other: ("Ignore", () => FriendCommands.Ignore(from ?? "")));

    public static void Ask(string? from, string title, string question, string yes, Request<Response> accept, string no, Request decline,
        string words, string sound) => Ask(from, title, question, yes, () => Accept(accept), no, decline, words, sound);

    public static void Accept(Request<Response> yes)
    {
        // A second invitation may have come before anybody has answered to the first.
        if (!PendingRequests.Send(yes)) Send(yes);
    }

    /// <param name="wantsPeace">Whether the player has said no himself.</param>
    public static void Decline(string? from, Request no, bool wantsPeace = true)
    {
        Send(no);
        if (!wantsPeace) return;
        foreach (string old in declined.Keys.Where(static name => declined[name].Until < Now).ToList()) declined.Remove(old);
        declined[from ?? ""] = (declined.GetValueOrDefault(from ?? "").Times + 1, Now + Peace);
        if (declined.Count >= Crowd)
        {
            if (onlyFriendsUntil < Now) ChatLines.Notice("For two minutes, only your friends and your party can ask you anything.");
            onlyFriendsUntil = Now + Peace;
        }
        UIManager.LeaveAlone();
    }

    static void Send(Request answer) => Tellum.Instance?.sendRequest(answer);
}
