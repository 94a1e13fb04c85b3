namespace Everglow.Engine.Input;

[Flags] public enum Modifiers { None, Shift = 1, Ctrl = 2, Alt = 4, Meta = 8 }

public enum KeyEventKind { Down, Text, Composition }

/// <summary>Something typed: a key, letters, or letters still being composed.</summary>
/// <param name="Text">The key's name, or what was typed or is being composed.</param>
/// <param name="Letter">For a key, the letter from a to z that the player's keyboard has printed on it; keys are named by their place.</param>
/// <param name="Sign">For a key, what it writes with the modifiers that are held, also while nobody types.</param>
public readonly record struct KeyEvent(KeyEventKind Kind, string Text, Modifiers Modifiers = Modifiers.None, bool IsRepeat = false, char Letter = '\0', char Sign = '\0');
