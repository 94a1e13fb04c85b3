using Everglow.Engine.Core;

namespace Everglow.Engine.Scene;

/// <summary>A coroutine of a component, which continues over several frames.</summary>
public sealed class Routine
{
    /// <summary>A map may start more and more that wait for ever.</summary>
    const int MostWithArchives = 20_000;

    readonly List<IEnumerator<Wait>> steps = new(2);
    readonly Component owner;
    readonly Host host;
    List<Routine>? waiting;
    Wait wait;
    int waitingSince;
    double wakeAt;
    bool isInside, isStopping, isDropped;

    internal Routine(Component owner, Host host, IEnumerator<Wait>? first)
    {
        (this.owner, this.host) = (owner, host);
        if (first == null) return;
        steps.Add(first);
        IsRunning = true;
    }

    public bool IsRunning { get; private set; }

    internal static bool HasRoom(Component it)
    {
        var host = Host.Current;
        if (host.Routines.Count < MostWithArchives) return true;
        if (host.Stopped.Add(nameof(Routine))) Log.Error($"{Host.PlaceOf(it)} starts nothing more: too much is under way");
        return false;
    }

    /// <summary>Stops it and runs its finally blocks.</summary>
    public void Stop()
    {
        if (!IsRunning) return;
        if (isInside) isStopping = true;
        else Finish(true);
    }

    /// <summary>Ends it without running its finally blocks.</summary>
    internal void Drop()
    {
        if (!IsRunning) return;
        if (isInside) isDropped = true;
        else Finish(false);
    }

    internal bool IsReady(bool endOfFrame)
    {
        if (!IsRunning || isInside) return false;
        if (wait.What == Wait.Kind.EndOfFrame) return endOfFrame && waitingSince != host.EndOfFrameCount;
        if (endOfFrame || waitingSince == host.Clock.Frame || !FrameShare.HasTime(owner)) return false;
        switch (wait.What)
        {
            case Wait.Kind.Frame: return true;
            case Wait.Kind.Seconds: return host.Clock.Exact >= wakeAt;
            case Wait.Kind.RealSeconds: return host.Clock.ExactUnscaled >= wakeAt;
            case Wait.Kind.Task:
                var task = (Task)wait.Subject!;
                if (task.IsFaulted) Host.Report(owner, "awaited task", task.Exception!.GetBaseException());
                return task.IsCompleted;
            case Wait.Kind.Until:
                try { return ((Func<bool>)wait.Subject!)(); }
                catch (Exception error)
                {
                    Host.Report(owner, "routine", error);
                    Finish(true);
                    return false;
                }
            default: return false;
        }
    }

    /// <summary>Runs it to its next wait.</summary>
    internal void Advance()
    {
        isInside = true;
        bool hasWait = false;
        while (!hasWait)
        {
            bool goesOn;
            try { goesOn = steps[^1].MoveNext(); }
            catch (Exception error)
            {
                Host.Report(owner, "routine", error);
                steps.RemoveAt(steps.Count - 1);
                isStopping = true;
                goesOn = false;
            }
            // A turn is no wait: with time left, the rest would have been done already.
            bool isDue = goesOn && steps[^1].Current.What == Wait.Kind.Turn;
            if (isStopping || isDropped && !isDue) break;
            if (goesOn) hasWait = Take(steps[^1].Current);
            else
            {
                steps.RemoveAt(steps.Count - 1);
                if (steps.Count == 0) break;
            }
        }
        isInside = false;
        if (!hasWait) Finish(!isDropped);
    }

    bool Take(in Wait next)
    {
        wait = next;
        waitingSince = next.What == Wait.Kind.EndOfFrame ? host.EndOfFrameCount : host.Clock.Frame;
        switch (next.What)
        {
            case Wait.Kind.Steps:
                steps.Add((IEnumerator<Wait>)next.Subject!);
                return false;
            case Wait.Kind.Routine:
                var other = (Routine)next.Subject!;
                if (!other.IsRunning) return false;
                (other.waiting ??= []).Add(this);
                return true;
            // The sum of frame times is often slightly too small; without this margin one second would take a frame too long.
            case Wait.Kind.Seconds: wakeAt = host.Clock.Exact + next.Time - 1e-5; return true;
            case Wait.Kind.RealSeconds: wakeAt = host.Clock.ExactUnscaled + next.Time - 1e-5; return true;
            case Wait.Kind.Turn: host.Post(TakeTurn); return true;
            default: return true;
        }
    }

    void TakeTurn()
    {
        if (IsRunning) Advance();
    }

    void Finish(bool cleanUp)
    {
        IsRunning = false;
        if (cleanUp)
            for (int i = steps.Count - 1; i >= 0; i--)
                try { steps[i].Dispose(); }
                catch (Exception error) { Host.Report(owner, "clean-up of a routine", error); }
        steps.Clear();
        owner.Forget(this);
        if (waiting == null) return;
        foreach (var other in waiting)
            if (other.IsRunning && !other.isInside && other.wait.Subject == this) other.Advance();
        waiting = null;
    }
}
