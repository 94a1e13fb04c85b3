/*
 * Fills the delegates and handler lists of lower areas with calls into the UI, so that those areas
 * can ask about dialogs and report trouble. The runtime runs it as a module initializer, without a
 * call from elsewhere.
 */
using System.Runtime.CompilerServices;
using Everglow.Engine.Platform;
using Everglow.Input;
using Everglow.Settings;

namespace Everglow.Ui;

/// <summary>Hears and answers lower areas, where no component of the scene could.</summary>
static class Joints
{
    [ModuleInitializer]
    internal static void Join()
    {
        // Reads the instance at each call, so the answer follows dialogs opened later.
        InputManager.QuestionIsOpen = static () => UIConfirmation.instance != null;
        GameInput.DialogIsOpen = static () => UIManager.IsDialogOpen;
        DeviceThermalWatch.Overheated.Add(static () =>
            ChatLines.Add("<color=red>Lowering performance to prevent device from overheating.</color>"));
        Archives.CannotBeKept.Add(static _ =>
            Toaster.Toast("Your disk is full or protected. You can play, but everything is downloaded anew each time.", 8));
        Desktop.NotOpened.Add(WebPages.TellAddress);
        PendingRequests.Unanswered.Add(static why => UINotify.ShowError(why, 6));
    }
}
