using Everglow.Engine.Platform;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>What something of a map asks the player, or opens before him.</summary>
/// <remarks>
/// It waits while another question or the loading screen is open. What he has neither pressed nor walked on also waits while he is busy,
/// travels or stands before a window, and then, or after a "No", for a moment in which he can do something himself. With its room it ends.
/// </remarks>
/// <param name="isByItself">Whether it asks wherever the player walks.</param>
public sealed class MapQuestion(Component asker, bool isByItself = false)
{
    Routine? waiting;
    UIConfirmation? question;

    /// <summary>Asks a question. It stays as it is while it is open.</summary>
    public void Ask(string title, string message, string yes, Action onYes, string no, bool blocksScreen = true)
    {
        if (question.IsAlive()) return;
        Open(isWished =>
        {
            question = UIConfirmation.Ask(title, message, yes, onYes, no, Decline, blocksScreen: blocksScreen, unexpected: !isWished);
            asker.AtEnd(TakeBack);
        });
    }

    static void Decline()
    {
        if (UIConfirmation.IsAnswered) UIManager.LeaveAlone();
    }

    /// <summary>Opens a window or a talk.</summary>
    public void Open(Action open) => Open(_ =>
    {
        open();
        UIManager.LeaveAlone();                 // the window comes with the server's answer
    });

    void Open(Action<bool> open)
    {
        // Of all that follows a press, only the first comes at once.
        bool isWished = PlayerPress.IsHandled && !UIManager.IsDialogOpen || !isByItself && MovementController.IsPlayerMoving;
        waiting?.Stop();
        waiting = asker.Run(WaitForTurn(isWished, open));
    }

    static IEnumerator<Wait> WaitForTurn(bool isWished, Action<bool> open)
    {
        while (!isWished && IsBusy() || UIManager.IsShown("Loader") || UIManager.IsDialogOpen) yield return Wait.NextFrame;
        open(isWished);
    }

    static bool IsBusy()
    {
        if (GameInput.Instance?.AnyWindowOpen() == true) UIManager.LeaveAlone();
        return UIManager.IsPlayerBusy;
    }

    /// <summary>Takes it back: the player has gone away. Another question that has come meanwhile stays.</summary>
    public void TakeBack()
    {
        waiting?.Stop();
        if (question.IsAlive() && UIConfirmation.instance == question && UIManager.IsShown("Confirm")) UIManager.Exit();
        question = null;
    }
}
