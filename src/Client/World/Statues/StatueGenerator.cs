using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>Lets players have a statue made of themselves.</summary>
public static class StatueGenerator
{
    const string Achievement = "ip25", Waiting = "Please wait statue generating",
        StillMade = "Your statue is not ready yet. You need not wait here: you will be told when it is done.";
    const int FirstBit = 6, LastBit = 10;

    [PerVisit] static float nextAllowedAt;

    public static void Generate()
    {
        float left = nextAllowedAt - Host.Current.Clock.Unscaled;
        if (!IsEligible()) UIMessageBox.Show("Whoops!", "You are not eligible to generate a statue.");
        else if (left > 0) UIMessageBox.Show("Statue", CooldownText(left));
        else if (PendingRequests.Send(new RequestGenerateStatue(), static answer =>
                 {
                     if (answer == null) Tell("Statue", StillMade);
                 })) UIMessageBox.Show("Generating Statue", Waiting, allowDismiss: false);
    }

    static bool IsEligible()
    {
        for (int bit = FirstBit; bit <= LastBit; bit++)
            if (Entity.myPlayerData.Info?.hasAchievement(Achievement, bit) == true) return true;
        return false;
    }

    internal static string CooldownText(float secondsRemaining)
    {
        int seconds = (int)MathF.Ceiling(secondsRemaining);
        return $"You can generate another statue in {seconds / 60}m {seconds % 60}s.";
    }

    internal static void OnResult(bool success, string message, int cooldownRemainingMs)
    {
        if (cooldownRemainingMs > 0) nextAllowedAt = Host.Current.Clock.Unscaled + cooldownRemainingMs / 1000f;
        string title = success || cooldownRemainingMs > 0 ? "Statue" : "Whoops!";
        Tell(title, message);
    }

    static void Tell(string title, string message)
    {
        if (UIMessageBox.instance is { IsOpen: true } box && box.TextMessage.Text is Waiting or StillMade) box.Resolve(title, message);
        else UIMessageBox.Show(title, message);
    }
}
