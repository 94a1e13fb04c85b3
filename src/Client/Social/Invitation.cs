using Everglow.Ui;

namespace Everglow.Social;

/// <summary>A question of another player.</summary>
static class Invitation
{
    public static void Ask(string title, string question, string yes, Action onYes, string no, Request decline) =>
        UIConfirmation.Ask(title, question, yes, onYes, no, () => Send(decline), true);

    public static void Ask(string title, string question, string yes, Request accept, string no, Request decline) =>
        Ask(title, question, yes, () => Send(accept), no, decline);

    static void Send(Request answer) => Tellum.Instance?.sendRequest(answer);
}
