/*
 * Opens the text field with slash or Enter while nothing is selected, colours its text with each
 * change and logs what is submitted. OnEnabled connects the field to Colour and Submit; Submit
 * then clears the field and the selection, which lets OnUpdate listen for the keys again.
 */
using Everglow.Engine.Input;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Toolbox;

/// <summary>A line to type in, as for a chat, whose colour depends on the command with which it begins.</summary>
public sealed class InputFieldTest : Component
{
    [Required] public TextInput myInputField = null!;
    public Color normalTextColor = Color.Black;

    static readonly Color travels = Util.IntToColor(0xB8860B), whispers = Util.IntToColor(0x8000FF);
    /// <summary>
    /// The first prefix that fits wins and no space is required after it: "/whisper" is already
    /// caught by "/w", which has the same colour.
    /// </summary>
    static readonly (string Prefix, Color Color)[] commandColors =
        [("/goto", travels), ("/join", travels), ("/w", whispers), ("/whisper", whispers)];

    protected override void OnEnabled()
    {
        Hear(myInputField.Changed, Colour);
        Hear(myInputField.Submitted, Submit);
    }

    protected override void OnUpdate()
    {
        // While a control is selected, slash and Enter belong to it; otherwise a slash typed in
        // the middle of a line would replace the text.
        if (UiEvents.Selected != null) return;
        if (InputManager.KeyPressedThisFrame(Key.Slash)) Focus("/");
        else if (InputManager.KeyPressedThisFrame(Key.Enter) || InputManager.KeyPressedThisFrame(Key.NumpadEnter)) Focus("");
    }

    void Focus(string text)
    {
        myInputField.SetSilently(text);
        myInputField.Activate();
        myInputField.Caret = text.Length;
    }

    void Submit(string text)
    {
        if (!string.IsNullOrWhiteSpace(text)) Log.Info("Submitted: " + text);
        myInputField.SetSilently("");
        UiEvents.Selected = null;
        // The text was set silently, so the colour is reset by a direct call.
        Colour("");
    }

    void Colour(string text)
    {
        if (!myInputField.Label.IsAlive()) return;
        var command = Array.Find(commandColors, it => text.StartsWith(it.Prefix, StringComparison.Ordinal));
        // Without a match, Find returns the default tuple, whose Prefix is null.
        myInputField.Label.Color = command.Prefix == null ? normalTextColor : command.Color;
    }
}
