using Everglow.Engine.Core;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Scene;

/// <summary>What both kinds of signal share: listeners that may come and go while they are called, also from other threads.</summary>
public abstract class SignalBase<TListener> : ISignal where TListener : Delegate
{
    /// <summary>Never changed, only replaced, so whoever is just calling them keeps the list that he began with.</summary>
    volatile TListener[] listeners = [];
    List<StoredListener>? stored;

    /// <summary>Listeners set by a template; they are called first.</summary>
    public IReadOnlyList<StoredListener> Stored => stored ?? (IReadOnlyList<StoredListener>)[];

    /// <summary>Whether anybody would hear it.</summary>
    public bool IsHeard => listeners.Length > 0 || stored != null;

    /// <summary>Adds a listener; one that is there already stays where it is.</summary>
    public void Add(TListener listener)
    {
        lock (this)
            if (Array.IndexOf(listeners, listener) < 0) listeners = [.. listeners, listener];
    }

    public void Remove(TListener listener)
    {
        lock (this)
        {
            int at = Array.IndexOf(listeners, listener);
            if (at >= 0) listeners = [.. listeners.AsSpan(0, at), .. listeners.AsSpan(at + 1)];
        }
    }

    /// <summary>Removes all listeners but the stored ones.</summary>
    public void Clear()
    {
        lock (this) listeners = [];
    }

    void ISignal.AddStored(StoredListener listener) => (stored ??= []).Add(listener);
    void ISignal.Remove(Delegate listener) => Remove((TListener)listener);

    private protected TListener[] Listeners => listeners;

    /// <summary>Whether a listener is still to be called: one who was removed meanwhile is not, nor one that no longer exists.</summary>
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

/// <summary>Calls everybody who asked for it.</summary>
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

/// <summary>Calls everybody who asked for it, with a value.</summary>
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
