using Everglow.Settings;
using Everglow.Ui;

namespace Everglow.Social;

/// <summary>A question of another player.</summary>
static class Invitation
{
    /// <summary>Whether it is declined unseen, because the player ignores who asks, or the chat would not show these words.</summary>
    public static bool IsDeclined(string? from, Request decline, string words = "")
    {
        if (!SettingsManager.IsIgnoring(from) && ChatFilter.BlockedReason(words) == null && !ChatFilter.IsRude(words)) return false;
        Send(decline);
        return true;
    }

    public static void Ask(string title, string question, string yes, Action onYes, string no, Request decline, string? sound = null) =>
        UIConfirmation.Ask(title, question, yes, onYes, no, () => Send(decline), unexpected: true, sound: sound);

    public static void Ask(string title, string question, string yes, Request<Response> accept, string no, Request decline,
        string sound) => Ask(title, question, yes, () => Accept(accept), no, decline, sound);

    public static void Accept(Request<Response> yes)
    {
        // A second invitation may have come before anybody has answered to the first.
        if (!PendingRequests.Send(yes)) Send(yes);
    }

    static void Send(Request answer) => Tellum.Instance?.sendRequest(answer);
}
