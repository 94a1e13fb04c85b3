namespace Everglow.Engine.Input;

/// <summary>All keyboards together.</summary>
public sealed class Keyboard() : Device("Keyboard")
{
    readonly List<KeyEvent> events = [];

    /// <summary>What was typed in this frame, in order.</summary>
    public IReadOnlyList<KeyEvent> Events => events;
    public bool AnyWentDown { get; private set; }

    public Modifiers Modifiers =>
        (this["leftShift"].IsDown || this["rightShift"].IsDown ? Modifiers.Shift : 0)
        | (this["leftCtrl"].IsDown || this["rightCtrl"].IsDown ? Modifiers.Ctrl : 0)
        | (this["leftAlt"].IsDown || this["rightAlt"].IsDown ? Modifiers.Alt : 0)
        | (this["leftMeta"].IsDown || this["rightMeta"].IsDown ? Modifiers.Meta : 0);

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
