using Everglow.Engine.Resources;

namespace Everglow.Engine.Scene;

/// <summary>The common part of both signals. Listeners may be added and removed while they are called, also from other threads.</summary>
public abstract class SignalBase<TListener> : ISignal where TListener : Delegate
{
    /// <summary>Never modified, only replaced, so that a running call keeps the list that it started with.</summary>
    volatile TListener[] listeners = [];
    List<StoredListener>? stored;

    /// <summary>Listeners set by a template; they are called first.</summary>
    public IReadOnlyList<StoredListener> Stored => stored ?? (IReadOnlyList<StoredListener>)[];

    /// <summary>Whether it has any listener.</summary>
    public bool IsHeard => listeners.Length > 0 || stored != null;

    /// <summary>Adds a listener; if it was added before, it keeps its position.</summary>
    public void Add(TListener listener)
    {
        lock (this)
            if (Array.IndexOf(listeners, listener) < 0) listeners = [.. listeners, listener];
    }

    /// <summary>Adds a listener for a component. Several components may bring the same static one: each adds and removes its own.</summary>
    internal void AddFor(TListener listener)
    {
        if (listener.Target is Lifetime) Add(listener);
        else lock (this) listeners = [.. listeners, listener];
    }

    public void Remove(TListener listener)
    {
        lock (this)
        {
            int at = Array.IndexOf(listeners, listener);
            if (at >= 0) listeners = [.. listeners.AsSpan(0, at), .. listeners.AsSpan(at + 1)];
        }
    }

    /// <summary>Removes all listeners except those set by a template.</summary>
    public void Clear()
    {
        lock (this) listeners = [];
    }

    void ISignal.AddStored(StoredListener listener) => (stored ??= []).Add(listener);
    void ISignal.Remove(Delegate listener) => Remove((TListener)listener);

    private protected TListener[] Listeners => listeners;

    /// <summary>Whether a listener must still be called: not if it was removed, or its object destroyed, since the call began.</summary>
    private protected bool Listens(TListener listener, TListener[] begun)
    {
        if (listeners != begun && Array.IndexOf(listeners, listener) < 0) return false;
        if (listener.Target is not Lifetime { IsDead: true }) return true;
        Remove(listener);
        return false;
    }

    private protected static void Report(Exception error, TListener listener) =>
        Host.Report(listener.Target, $"listener {listener.Method.Name}", error);
}

/// <summary>An event without a value.</summary>
public sealed class Signal : SignalBase<Action>
{
    public void Raise()
    {
        for (int i = 0; i < Stored.Count; i++) Stored[i].Call();
        var begun = Listeners;
        foreach (var listener in begun)
        {
            if (!Listens(listener, begun)) continue;
            try { listener(); }
            catch (Exception error) { Report(error, listener); }
        }
    }
}

/// <summary>An event with a value.</summary>
public sealed class Signal<T> : SignalBase<Action<T>>
{
    public void Raise(T value)
    {
        for (int i = 0; i < Stored.Count; i++) Stored[i].Call(value);
        var begun = Listeners;
        foreach (var listener in begun)
        {
            if (!Listens(listener, begun)) continue;
            try { listener(value); }
            catch (Exception error) { Report(error, listener); }
        }
    }
}
