using System.Text.RegularExpressions;
using Everglow.Engine.Platform;

namespace Everglow.Ui;

/// <summary>Opens pages whose addresses come from a server, a map or another archive.</summary>
public static partial class WebPages
{
    /// <summary>So long the question takes no answer: a press meant for what it covers must not open a page.</summary>
    const float Pause = 0.4f;
    const int LongestHost = 60;
    const float TimeToCopy = 30;

    /// <summary>Asks whether the page shall open, and says whose it is.</summary>
    public static void Offer(string address)
    {
        if (!Desktop.MayOpen(address, out var page)) return;
        string question = $"Visit this website?\n{Shown(page.IdnHost)}\nIt will open in your web browser.";
        UIConfirmation.Ask("Website", question, "Visit", () => Desktop.Open(page.AbsoluteUri), "Not Now")?.SetInteractionDelay(Pause);
    }

    /// <summary>Opens a page of the server that the player has chosen at once; others ask.</summary>
    public static void Visit(string address)
    {
        if (Http.IsAddress(address, out var page) && OwnNetwork.IsChosen(page.IdnHost, page.Port)) Desktop.Open(address);
        else Offer(address);
    }

    /// <summary>Where no browser opens, the player can type the address elsewhere.</summary>
    internal static void TellAddress(Uri page)
    {
        string text = $"No web browser has opened. This is the page:\n\n{WithoutSecrets(page)}";
        // The editor for cutscenes has no message boxes.
        if (UIManager.Instance is { IsRunning: true }) UIManager.ShowLater(text, true, () => UIMessageBox.Show("Website", text));
        else Toaster.Toast(text, TimeToCopy);
    }

    /// <summary>Others may see the screen, or get a picture of it.</summary>
    static string WithoutSecrets(Uri page) =>
        Secret().Replace(page.GetComponents(UriComponents.HttpRequestUrl | UriComponents.Fragment, UriFormat.UriEscaped), "...");

    [GeneratedRegex("(?<=[?&#][^=&#]*(key|token|pass|secret|session|auth)[^=&#]*=)[^&#]+", RegexOptions.IgnoreCase)]
    private static partial Regex Secret();

    /// <summary>The end of a name says whose it is.</summary>
    static string Shown(string host) => host.Length <= LongestHost ? host : "..." + host[^LongestHost..];
}
