using Everglow.Settings;
using Everglow.Ui;

namespace Everglow.Social;

/// <summary>A question of another player.</summary>
static class Invitation
{
    /// <summary>After a "No", nobody asks again for so many seconds.</summary>
    const float Peace = 120;

    /// <summary>Whoever declines so many players within that time is then asked only by friends for as long.</summary>
    const int Crowd = 3;

    static float Now => Host.Current.Clock.Unscaled;

    [PerVisit] static readonly Dictionary<string, float> declined = new(StringComparer.OrdinalIgnoreCase);
    [PerVisit] static float onlyFriendsUntil;

    /// <summary>Whether a player may ask nothing now, because this one ignores him or has just declined.</summary>
    public static bool IsUnwanted(string? from) => SettingsManager.IsIgnoring(from) || declined.GetValueOrDefault(from ?? "") > Now
        || onlyFriendsUntil > Now && FriendsList.getFriend(from) == null;

    /// <summary>Declines unseen what somebody asks who may not, or in words that the chat would not show.</summary>
    public static bool IsDeclined(string? from, Request decline, string words = "")
    {
        if (!IsUnwanted(from) && ChatFilter.BlockedReason(words) == null && !ChatFilter.IsRude(words)) return false;
        Send(decline);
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
        foreach (string old in declined.Keys.Where(static name => declined[name] < Now).ToList()) declined.Remove(old);
        declined[from ?? ""] = Now + Peace;
        if (declined.Count >= Crowd)
        {
            if (onlyFriendsUntil < Now) ChatLines.Notice("For two minutes, only your friends can ask you anything.");
            onlyFriendsUntil = Now + Peace;
        }
        UIManager.LeaveAlone();
    }

    static void Send(Request answer) => Tellum.Instance?.sendRequest(answer);
}
