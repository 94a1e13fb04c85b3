namespace Everglow.Engine.Input;

/// <summary>All connected keyboards as one.</summary>
public sealed class Keyboard : Device
{
    static readonly string[] Names = [.. Enum.GetNames<Key>().Select(ToPathName)];

    readonly List<KeyEvent> events = [];
    readonly ButtonControl[] keys;

    public Keyboard() : base("Keyboard") => keys = [.. Names.Select(name => this[name])];

    /// <summary>The keyboard input of this frame, in order.</summary>
    public IReadOnlyList<KeyEvent> Events => events;
    public bool AnyWentDown { get; private set; }

    public ButtonControl this[Key key] => keys[(int)key];

    /// <summary>The name of a key in paths: "1", "leftArrow", "f1".</summary>
    public static string NameOf(Key key) => Names[(int)key];

    /// <summary>The key of that name, or none.</summary>
    public static Key Find(string name)
    {
        int at = Array.FindIndex(Names, known => known.Equals(name, StringComparison.OrdinalIgnoreCase));
        return at < 0 ? Key.None : (Key)at;
    }

    /// <summary>
    /// The character printed on a key of the player's keyboard, without Shift; '\0' for keys that type nothing, and without a window.
    /// </summary>
    public static char SignOn(Key key) => SystemInput.SignOn(key);

    public Modifiers Modifiers =>
        (this[Key.LeftShift].IsDown || this[Key.RightShift].IsDown ? Modifiers.Shift : 0)
        | (this[Key.LeftCtrl].IsDown || this[Key.RightCtrl].IsDown ? Modifiers.Ctrl : 0)
        | (this[Key.LeftAlt].IsDown || this[Key.RightAlt].IsDown ? Modifiers.Alt : 0)
        | (this[Key.LeftMeta].IsDown || this[Key.RightMeta].IsDown ? Modifiers.Meta : 0);

    static string ToPathName(string key) => key.StartsWith("Digit") ? key[5..] : char.ToLowerInvariant(key[0]) + key[1..];

    internal void Add(in KeyEvent typed)
    {
        events.Add(typed);
        if (typed is { Kind: KeyEventKind.Down, IsRepeat: false }) AnyWentDown = true;
    }

    internal override void BeginFrame()
    {
        base.BeginFrame();
        events.Clear();
        AnyWentDown = false;
    }
}
