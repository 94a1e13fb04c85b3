using Everglow.Settings;
using Everglow.Ui;

namespace Everglow.Social;

/// <summary>A question of another player, who can put tags into names.</summary>
static class Invitation
{
    /// <summary>Whether the question is declined at once, and never shown: that of somebody whom the player ignores, and a text that he must not see.</summary>
    /// <param name="text">The other player's own words, censored.</param>
    public static bool IsDeclined(string? from, Request decline, string? text = "")
    {
        if (text != null && !SettingsManager.IsIgnoring(from)) return false;
        Send(decline);
        return true;
    }

    public static void Ask(string title, string question, string yes, Action onYes, string no, Request decline) =>
        UIConfirmation.Ask(title, UIChatActions.NeutralizeTags(question), yes, onYes, no, () => Send(decline), true);

    public static void Ask(string title, string question, string yes, Request accept, string no, Request decline) =>
        Ask(title, question, yes, () => Send(accept), no, decline);

    static void Send(Request answer) => Tellum.Instance?.sendRequest(answer);
}
