using Everglow.Engine.Core;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Scene;

/// <summary>What both kinds of signal share: listeners that may come and go while they are called.</summary>
public abstract class SignalBase<TListener> : ISignal where TListener : Delegate
{
    readonly List<TListener?> listeners = [];
    List<StoredListener>? stored;
    int raising;
    bool hasGaps;

    /// <summary>Listeners set by a template; they are called first.</summary>
    public IReadOnlyList<StoredListener> Stored => stored ?? (IReadOnlyList<StoredListener>)[];

    /// <summary>Adds a listener; one that is there already stays where it is.</summary>
    public void Add(TListener listener)
    {
        if (!listeners.Contains(listener)) listeners.Add(listener);
    }

    public void Remove(TListener listener)
    {
        int at = listeners.IndexOf(listener);
        if (at >= 0) Drop(at);
    }

    /// <summary>Removes all listeners but the stored ones.</summary>
    public void Clear()
    {
        for (int i = listeners.Count - 1; i >= 0; i--) Drop(i);
    }

    void ISignal.AddStored(StoredListener listener) => (stored ??= []).Add(listener);

    void Drop(int at)
    {
        if (raising == 0) listeners.RemoveAt(at);
        else (listeners[at], hasGaps) = (null, true);
    }

    private protected int Begin()
    {
        raising++;
        return listeners.Count;
    }

    private protected TListener? Next(int at)
    {
        var listener = listeners[at];
        if (listener?.Target is not Lifetime { IsDead: true }) return listener;
        Drop(at);
        return null;
    }

    private protected void Finish()
    {
        if (--raising > 0 || !hasGaps) return;
        listeners.RemoveAll(listener => listener == null);
        hasGaps = false;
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
        int count = Begin();
        for (int i = 0; i < count; i++)
        {
            if (Next(i) is not { } listener) continue;
            try { listener(); }
            catch (Exception error) { Report(error, listener); }
        }
        Finish();
    }
}

/// <summary>Calls everybody who asked for it, with a value.</summary>
public sealed class Signal<T> : SignalBase<Action<T>>
{
    public void Raise(T value)
    {
        for (int i = 0; i < Stored.Count; i++) Stored[i].Call(value);
        int count = Begin();
        for (int i = 0; i < count; i++)
        {
            if (Next(i) is not { } listener) continue;
            try { listener(value); }
            catch (Exception error) { Report(error, listener); }
        }
        Finish();
    }
}
