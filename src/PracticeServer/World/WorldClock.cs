namespace Everglow.PracticeServer;

/// <summary>The world's thread and clock. All game logic runs on this thread, so it needs no locks.</summary>
sealed class WorldClock : IDisposable
{
    const double Step = 20;

    /// <summary>A new world's first time. What has never happened counts as long ago.</summary>
    const long Beginning = 1_000_000;

    /// <summary>The speed of the clock, with its time and the real time when that speed was set.</summary>
    sealed record Pace(double Share, long World, long Real, bool ByHand);

    [ThreadStatic] static WorldClock? own;

    readonly Log log;
    readonly Queue<Action> next = [];
    readonly PriorityQueue<Action, (long Due, long Order)> later = new();
    readonly object gate = new();
    Pace pace = new(1, Beginning, Environment.TickCount64, false);
    double rest;
    long order;
    bool ended;

    public WorldClock(Log log)
    {
        this.log = log;
        new Thread(Run) { IsBackground = true, Name = "Practice world" }.Start();
    }

    /// <summary>Milliseconds of the world that runs on the calling thread.</summary>
    public static long Now => own!.Time;

    /// <summary>Milliseconds of this world; can be read on any thread.</summary>
    public long Time
    {
        get
        {
            var run = pace;
            return run.World + (run.ByHand ? 0 : (long)((Environment.TickCount64 - run.Real) * run.Share));
        }
    }

    /// <summary>Slows the clock down or speeds it up; 1 is normal.</summary>
    public void SetPace(double share)
    {
        lock (gate) pace = new(Math.Clamp(share, 0.01, 10), Time, Environment.TickCount64, pace.ByHand);
    }

    /// <summary>Lets the clock go on from a later time.</summary>
    public void GoOnFrom(long time)
    {
        lock (gate) pace = pace with { World = Math.Max(time, Time), Real = Environment.TickCount64 };
    }

    /// <summary>Advances the clock.</summary>
    /// <remarks>After the first call it no longer runs by itself. Everything that is due has happened when this returns.</remarks>
    public void Advance(double milliseconds)
    {
        for (; milliseconds > 0; milliseconds -= Step)
        {
            lock (gate)
            {
                rest += Math.Min(milliseconds, Step) * pace.Share;
                pace = pace with { World = Time + (long)rest, ByHand = true };
                rest -= (long)rest;
            }
            if (!ended) Ask(static () => 0).Wait();
        }
    }

    /// <summary>Completes after that much time of this world.</summary>
    public Task Wait(double milliseconds)
    {
        if (milliseconds <= 0) return Task.CompletedTask;
        var end = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        After(milliseconds, end.SetResult);
        return end.Task;
    }

    public void Post(Action work)
    {
        lock (gate)
        {
            next.Enqueue(work);
            Monitor.Pulse(gate);
        }
    }

    public void After(double milliseconds, Action work)
    {
        lock (gate)
        {
            later.Enqueue(work, (Time + (long)Math.Clamp(milliseconds, 0, int.MaxValue), order++));
            Monitor.Pulse(gate);
        }
    }

    /// <summary>Runs a function on the world's thread and returns its result.</summary>
    public Task<T> Ask<T>(Func<T> question)
    {
        var answer = new TaskCompletionSource<T>(TaskCreationOptions.RunContinuationsAsynchronously);
        Post(() =>
        {
            try { answer.SetResult(question()); }
            catch (Exception e) { answer.SetException(e); }
        });
        return answer.Task;
    }

    void Run()
    {
        own = this;
        while (Take() is { } work)
        {
            try { work(); }
            catch (Exception e) { log.Say($"Something failed in the practice world and was skipped: {e}"); }
        }
    }

    Action? Take()
    {
        lock (gate)
        {
            while (!ended)
            {
                if (later.TryPeek(out _, out var first) && first.Due <= Time) return later.Dequeue();
                if (next.TryDequeue(out var work)) return work;
                if (later.Count == 0) Monitor.Wait(gate);
                else Monitor.Wait(gate, (int)Math.Clamp((first.Due - Time) / pace.Share, 1, 60_000));
            }
            return null;
        }
    }

    public void Dispose()
    {
        lock (gate)
        {
            ended = true;
            Monitor.PulseAll(gate);
        }
    }
}
