namespace Everglow.Engine.Input;

[Flags] public enum Modifiers { None, Shift = 1, Ctrl = 2, Alt = 4, Meta = 8 }

public enum KeyEventKind { Down, Text, Composition }

/// <summary>Keyboard input: a key, text, or text that an input method is still composing.</summary>
/// <param name="Text">The key's name, or the typed or composed text.</param>
/// <param name="Letter">
/// For a key, the letter from a to z that is printed on the player's keyboard; the name goes by the key's position.
/// </param>
/// <param name="Sign">For a key, the character that it types with the held modifiers, even if no text field is active.</param>
public readonly record struct KeyEvent(KeyEventKind Kind, string Text, Modifiers Modifiers = Modifiers.None, bool IsRepeat = false,
    char Letter = '\0', char Sign = '\0')
{
    /// <summary>The letter that names a command of this key with Ctrl, or '\0'.</summary>
    public char Command => Letter != 0 ? Letter : Text.Length == 1 ? Text[0] : '\0';
}
