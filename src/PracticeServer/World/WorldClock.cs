namespace Everglow.PracticeServer;

/// <summary>The world's own thread: everything that happens in it happens here, one thing after the other.</summary>
sealed class WorldClock : IDisposable
{
    readonly Log log;
    readonly Queue<Action> next = [];
    readonly PriorityQueue<Action, (long Due, long Order)> later = new();
    readonly object gate = new();
    long order;
    bool ended;

    public WorldClock(Log log)
    {
        this.log = log;
        new Thread(Run) { IsBackground = true, Name = "Practice world" }.Start();
    }

    /// <summary>How fast the world's time runs, and what it and the real one said when that began.</summary>
    sealed record Pace(double Share, long World, long Real);

    static Pace pace = new(1, 0, 0);

    public static long Now
    {
        get
        {
            var run = pace;
            return run.World + (long)((Environment.TickCount64 - run.Real) * run.Share);
        }
    }

    /// <summary>Lets the time of all practice worlds run slower or faster; 1 is as usual.</summary>
    public static void SetPace(double share) => pace = new(Math.Clamp(share, 0.01, 10), Now, Environment.TickCount64);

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
            later.Enqueue(work, (Now + (long)Math.Clamp(milliseconds, 0, int.MaxValue), order++));
            Monitor.Pulse(gate);
        }
    }

    /// <summary>Asks the world something from another thread.</summary>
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
                if (later.TryPeek(out _, out var first) && first.Due <= Now) return later.Dequeue();
                if (next.TryDequeue(out var work)) return work;
                if (later.Count == 0) Monitor.Wait(gate);
                else Monitor.Wait(gate, (int)Math.Clamp((first.Due - Now) / pace.Share, 1, 60_000));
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
