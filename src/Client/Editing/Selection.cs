namespace Everglow.Editing;

/// <summary>The selected things, one of them the main one. What one action does to them is told once.</summary>
/// <param name="mark">Shows whether a thing is selected.</param>
public sealed class Selection<T>(Action<T, bool>? mark = null) where T : class
{
    readonly List<T> things = [];
    T? last;
    int batches;
    bool isDue;

    /// <summary>Raised with the main one, or with null when nothing is selected.</summary>
    public Signal<T?> Changed { get; } = new();

    /// <summary>In the order in which they were selected.</summary>
    public IReadOnlyList<T> Things => things;

    /// <summary>The one that was selected last; without it, the first.</summary>
    public T? Main => last ?? things.FirstOrDefault();

    public bool Has(T thing) => things.Contains(thing);

    /// <summary>Selects a thing and makes it the main one.</summary>
    /// <param name="additive">Whether the others stay selected.</param>
    public void Select(T thing, bool additive = false)
    {
        using var batch = Together();
        if (!additive)
            for (int i = things.Count - 1; i >= 0; i--)
                if (things[i] != thing) Remove(things[i]);
        if (!Has(thing))
        {
            things.Add(thing);
            mark?.Invoke(thing, true);
        }
        else if (last == thing) return;
        last = thing;
        isDue = true;
    }

    public void Deselect(T thing)
    {
        using var batch = Together();
        if (Has(thing)) Remove(thing);
    }

    public void Toggle(T thing)
    {
        if (Has(thing)) Deselect(thing);
        else Select(thing, true);
    }

    public void Clear()
    {
        using var batch = Together();
        while (things.Count > 0) Remove(things[^1]);
    }

    void Remove(T thing)
    {
        things.Remove(thing);
        if (last == thing) last = null;
        isDue = true;
        mark?.Invoke(thing, false);
    }

    /// <summary>Makes one action of all that happens until the result is disposed.</summary>
    public Batch Together()
    {
        batches++;
        return new(this);
    }

    public readonly struct Batch(Selection<T> selection) : IDisposable
    {
        public void Dispose()
        {
            if (--selection.batches > 0 || !selection.isDue) return;
            selection.isDue = false;
            selection.Changed.Raise(selection.Main);
        }
    }
}
