namespace Everglow.Engine.Input;

[Flags] public enum Modifiers { None, Shift = 1, Ctrl = 2, Alt = 4, Meta = 8 }

public enum KeyEventKind { Down, Text, Composition }

/// <summary>Something typed: a key, letters, or letters still being composed.</summary>
/// <param name="Text">The key's name, or what was typed or is being composed.</param>
public readonly record struct KeyEvent(KeyEventKind Kind, string Text, Modifiers Modifiers = Modifiers.None, bool IsRepeat = false);
