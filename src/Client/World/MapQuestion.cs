using Everglow.Entities;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>What something of a map asks the player, or opens before him.</summary>
/// <remarks>
/// All of it waits while another question or the loading screen is open. What he has not pressed also waits while he travels or stands
/// before a window, and then, or after a "No", for a moment in which he can do something himself. With its room it ends.
/// </remarks>
public sealed class MapQuestion(Component asker)
{
    /// <summary>In seconds.</summary>
    const float Rest = 2;

    [PerVisit] static float restsUntil;

    Routine? waiting;
    UIConfirmation? question;

    static float Now => Host.Current.Clock.Now;
    static bool IsWalking => Entity.mainPlayer?.eGO.OrNull()?.Get<MovementController>() is { IsMoving: true };

    /// <summary>Asks a question. It stays as it is while it is open.</summary>
    public void Ask(bool isPressed, string title, string message, string yes, Action onYes, string no, bool blocksScreen = true)
    {
        if (question.IsAlive()) return;
        Open(isPressed, () =>
        {
            question = UIConfirmation.Ask(title, message, yes, onYes, no, Decline, blocksScreen: blocksScreen,
                unexpected: !isPressed && !IsWalking);
            asker.AtEnd(TakeBack);
        });
    }

    static void Decline()
    {
        if (UIConfirmation.IsAnswered) restsUntil = Now + Rest;
    }

    /// <summary>Opens a window or a talk.</summary>
    public void Open(bool isPressed, Action open)
    {
        waiting?.Stop();
        waiting = asker.Run(WaitForTurn(isPressed, open));
    }

    IEnumerator<Wait> WaitForTurn(bool isPressed, Action open)
    {
        while (!isPressed && LeavesAlone() || UIManager.IsShown("Loader") || UIManager.IsDialogOpen) yield return Wait.NextFrame;
        open();
        if (isPressed || question.IsAlive()) yield break;
        // A window comes with the server's answer. The next one leaves him alone for a moment after it.
        for (float since = Now; Now < since + Rest || GameInput.Instance?.AnyWindowOpen() == true; restsUntil = Now + Rest)
            yield return Wait.NextFrame;
    }

    static bool LeavesAlone()
    {
        if (IsWalking) return Now < restsUntil;
        if (GameInput.Instance?.AnyWindowOpen() == true) restsUntil = Now + Rest;
        return Now < restsUntil || UIManager.IsPlayerBusy || Journey.IsUnderWay;
    }

    /// <summary>Takes it back: the player has gone away. Another question that has come meanwhile stays.</summary>
    public void TakeBack()
    {
        waiting?.Stop();
        if (question.IsAlive() && UIConfirmation.instance == question && UIManager.IsShown("Confirm")) UIManager.Exit();
        question = null;
    }
}
