namespace Everglow.Editing;

/// <summary>Steps back and forward through work that can be written as text.</summary>
/// <remarks>All changes of one frame, one drag or one edited field are one step.</remarks>
/// <param name="limit">How many steps back it keeps.</param>
/// <param name="write">Writes the work as it is now.</param>
/// <param name="read">Puts a written state in place of the work.</param>
/// <param name="isBusy">Whether a change is still going on. It is asked each time, because a drag can end without notice.</param>
public sealed class History(int limit, Func<string> write, Action<string> read, Func<bool> isBusy)
{
    readonly List<string> back = [], forward = [];
    bool isDue, isReading;

    /// <summary>Raised when the work has reached another state.</summary>
    public Signal Moved { get; } = new();

    /// <summary>The work at the last step.</summary>
    public string Now { get; private set; } = "";

    public bool IsBusy => isReading || isBusy();

    public bool CanUndo
    {
        get
        {
            Flush();
            return back.Count > 0;
        }
    }

    public bool CanRedo
    {
        get
        {
            Flush();
            return forward.Count > 0;
        }
    }

    /// <summary>Starts anew with the work as it is now.</summary>
    public void Begin()
    {
        back.Clear();
        forward.Clear();
        isDue = false;
        Now = write();
        Moved.Raise();
    }

    /// <summary>Tells that the work has changed.</summary>
    public void Touch() => isDue |= !isReading;

    /// <summary>Takes the step that is due. The editor calls it at the end of each frame.</summary>
    public void Flush()
    {
        if (!isDue || IsBusy) return;
        isDue = false;
        string state = write();
        if (state == Now) return;
        back.Add(Now);
        if (back.Count > limit) back.RemoveAt(0);
        forward.Clear();
        Now = state;
        Moved.Raise();
    }

    public void Undo() => Go(back, forward);
    public void Redo() => Go(forward, back);

    void Go(List<string> from, List<string> to)
    {
        Flush();
        if (from.Count == 0 || IsBusy) return;
        to.Add(Now);
        string state = from[^1];
        from.RemoveAt(from.Count - 1);
        isReading = true;
        try { read(state); }
        finally
        {
            (isReading, isDue) = (false, false);
            Now = write();
        }
        Moved.Raise();
    }
}
