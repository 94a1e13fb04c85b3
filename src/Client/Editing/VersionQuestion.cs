using Everglow.Ui;

namespace Everglow.Editing;

/// <summary>Asks staff which version of their work counts: their own, or what colleagues have saved meanwhile.</summary>
public static class VersionQuestion
{
    /// <summary>A line of the question, about one value.</summary>
    public static string Both(string name, string mine, string theirs) => $"{name}: yours {mine}, the server's {theirs}";

    /// <param name="editor">Who asks.</param>
    /// <param name="question">Shows both versions.</param>
    /// <param name="isOpen">Whether the editor still has the same work.</param>
    public static void Ask(Component editor, string title, string question, Action mine, Action theirs, Func<bool> isOpen) =>
        UIConfirmation.Ask(title, question, "Mine", mine, "The server's", () => Host.Current.Post(() =>
        {
            // A question that was only closed, or that the map has closed as it loads again, must not cost them theirs.
            if (editor.IsAlive() && editor.IsRunning && isOpen() && !UIManager.IsAnyShown)
                UIConfirmation.Ask(title, "Do you want to discard your version?", "Discard", theirs, "Keep it");
        }));
}
