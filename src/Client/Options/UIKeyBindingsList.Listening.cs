/*
 * Waits for one key or button press and binds it to the clicked row. StartListening raises
 * KeyBindings.IsListening and OnUpdate then polls the devices each frame. A press goes through
 * Finish, which ends the listening before it shows the result. StopListening is the common way
 * out, and usually leaves IsListening raised until the next OnUpdate.
 */
using Everglow.Engine.Input;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.Options;

/// <summary>Takes the next key or button as the new binding.</summary>
public sealed partial class UIKeyBindingsList
{
    UIKeyBindingRow? listening;
    /// <summary>
    /// The frame in which listening began; OnUpdate ignores input in it, so the press that clicked
    /// the row is not taken as the binding.
    /// </summary>
    int listenStartFrame = -1;
    bool releaseFreezeNextFrame;

    /// <summary>
    /// A row without an entry asks for the reset, and a second click on the listening row cancels
    /// it.
    /// </summary>
    public void OnRowClicked(UIKeyBindingRow row)
    {
        if (row.Entry == null)
        {
            StopListening(false);
            AskToReset();
        }
        else if (GamepadFace && !row.Entry.GamepadRebindable) ShowMessage(row, row.gamepadFixedText, row.errorColor);
        else if (row == listening) StopListening(false);
        else StartListening(row);
    }

    /// <summary>Gives all keys, or all buttons of the controller, back to what they did at first.</summary>
    void AskToReset()
    {
        // Read once, so that the answer resets what the question named, even if the player changes
        // device while it is open.
        bool isPad = GamepadFace;
        string question = $"All {(isPad ? "buttons" : "keys")} do again what they did at first. Those that you have chosen are lost.";
        UIConfirmation.Ask("Reset Key Bindings", question, "Reset", () =>
        {
            if (isPad) KeyBindings.ResetPadToDefaults();
            else KeyBindings.ResetToDefaults();
            // The list may be gone by the time the player answers.
            if (this.IsAlive()) RefreshAll();
        }, "Cancel");
    }

    public void StartListening(UIKeyBindingRow row)
    {
        // Stopping an earlier row may set releaseFreezeNextFrame. The next statement clears it
        // again, else the coming update would lower IsListening while the new row waits.
        StopListening(false);
        (releaseFreezeNextFrame, listening, listenStartFrame) = (false, row, Clock.Frame);
        KeyBindings.IsListening = true;
        this.OnCancel(() => StopListening(false));
        // Comes before SetValue, because clearing a message on this same row would write its old
        // binding over the prompt.
        ClearMessage();
        row.SetValue(GamepadFace ? row.gamepadListeningText : row.listeningText, row.listeningColor);
    }

    /// <param name="immediate">Else the game gets keys again only in the next frame, so that the chosen key does nothing yet.</param>
    public void StopListening(bool immediate)
    {
        var row = listening;
        listening = null;
        this.OnCancel(null);
        if (immediate) (releaseFreezeNextFrame, KeyBindings.IsListening) = (false, false);
        else if (KeyBindings.IsListening) releaseFreezeNextFrame = true;
        // Puts the binding back in place of the prompt.
        if (row != null) RefreshRow(row);
    }

    protected override void OnUpdate()
    {
        // Stands before the capture, so a key taken further down in this update keeps IsListening
        // raised until the next one.
        if (releaseFreezeNextFrame) (releaseFreezeNextFrame, KeyBindings.IsListening) = (false, false);
        if (listening is not { } row || Clock.Frame == listenStartFrame) return;
        if (GamepadFace) CaptureButton(row);
        else if (!Devices.HasKeyboard) StopListening(false);
        else if (FindPressedKey() is var key and not Key.None) Finish(row, KeyBindings.TryRebind(row.Entry, key, out string? error), error);
    }

    static Key FindPressedKey()
    {
        var keyboard = Devices.Keyboard;
        if (!keyboard.AnyWentDown) return Key.None;
        // If several keys went down together, the first in the order of the enum wins.
        foreach (var key in Enum.GetValues<Key>())
            if (key != Key.None && keyboard[key].Take()) return key;
        return Key.None;
    }

    void CaptureButton(UIKeyBindingRow row)
    {
        // Start is tested before the list of controls, so it cancels and cannot be bound here.
        if (Devices.Gamepad is not { } gamepad || gamepad["start"].Take())
        {
            StopListening(false);
            return;
        }
        foreach (string control in KeyBindings.PadControls)
            if (gamepad[control].Take())
            {
                Finish(row, KeyBindings.TryRebindPad(row.Entry, control, out string? error), error);
                return;
            }
    }

    void Finish(UIKeyBindingRow row, bool isTaken, string? error)
    {
        // Refreshes the row first, so that an error message written afterwards stays visible.
        StopListening(false);
        if (isTaken) RefreshAll();
        else ShowMessage(row, error, row.errorColor);
    }
}
