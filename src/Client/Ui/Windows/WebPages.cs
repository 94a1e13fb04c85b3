using Everglow.Engine.Platform;

namespace Everglow.Ui;

/// <summary>Opens pages whose addresses come from a server, a map or another archive.</summary>
public static class WebPages
{
    /// <summary>So long the question takes no answer: a press meant for what it covers must not open a page.</summary>
    const float Pause = 0.4f;
    const int LongestHost = 60;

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

    /// <summary>The end of a name says whose it is.</summary>
    static string Shown(string host) => host.Length <= LongestHost ? host : "..." + host[^LongestHost..];
}
