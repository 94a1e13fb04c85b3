namespace Everglow.PracticeServer;

/// <summary>Keeps the state of a world in its folder: reads it at the start, and writes it in the background after changes.</summary>
sealed class WorldStore(GameWorld world, WorldFolder folder, TimeSpan pause) : IDisposable
{
    const int PatienceMs = 10_000, MostWaitMs = 3000, PauseMs = 25;

    readonly CancellationTokenSource end = new();
    readonly SemaphoreSlim hurry = new(0);
    readonly List<string> news = [];

    /// <summary>Those who hear whether the next state could be written. They belong to the world's thread.</summary>
    List<Action<bool>> waiting = [];
    /// <summary>What takes back the changes of staff that are not on the disk yet, the newest last.</summary>
    readonly List<Action> changes = [];
    /// <summary>How many have begun to wait, and how many of them have heard something.</summary>
    long asked, tried;

    /// <summary>What other games have kept, and this one does not know.</summary>
    readonly Dictionary<string, JToken> unknown = [];
    StoredWorld? written;
    Task? writing;
    volatile bool fails;

    /// <summary>What players should know about their world, in plain words.</summary>
    public IEnumerable<string> News => fails ? [.. news, CannotWrite] : news;

    public const string Fails = "Your world cannot be saved at the moment. Perhaps the disk is full?";
    const string CannotWrite = $"{Fails} Play on: it is tried again and again.";

    /// <summary>Why this server forgets everything, although players expect that it stays; null if it does stay.</summary>
    public string? Obstacle { get; private set; }

    /// <summary>Why staff cannot store anything now, in a sentence; null if they can.</summary>
    public string? WhyNotStored => Obstacle is { } why ? $"{why}, so this would be lost." : fails ? Fails : null;

    /// <summary>Writes the state soon, and not only after the usual pause. Called on the world's thread.</summary>
    /// <param name="then">Gets whether all that has happened until now is on the disk, also on that thread.</param>
    public void Write(Action<bool> then)
    {
        if (writing == null)                                // nothing stays, and everybody knows that
        {
            then(true);
            return;
        }
        waiting.Add(then);
        Interlocked.Increment(ref asked);
        if (hurry.CurrentCount == 0) hurry.Release();
    }

    /// <summary>Remembers what a change is about to replace. It is there again if the disk refuses the change.</summary>
    public void Remember<TKey, T>(Dictionary<TKey, T> all, TKey key) where TKey : notnull
    {
        if (writing == null) return;
        bool exists = all.TryGetValue(key, out var former);
        changes.Add(() =>
        {
            if (exists) all[key] = former!;
            else all.Remove(key);
        });
    }

    /// <summary>Lets whoever waits for the disk hear of it before the world's time goes on.</summary>
    public void CatchUp() => SpinWait.SpinUntil(
        () => Interlocked.Read(ref tried) >= Interlocked.Read(ref asked) || end.IsCancellationRequested, PatienceMs);

    /// <summary>Takes up the stored state, after the files of the world are read, and keeps it from now on.</summary>
    public void Open()
    {
        if (end.IsCancellationRequested) return;
        if (!folder.Open())
        {
            Obstacle = "Another game has this world open";
            Tell("Everglow is open already, and your heroes are there. Here a new world begins, and nothing of it will be kept.");
            return;
        }
        if (Read() is { } state) Take(state);
        if (Obstacle == null) writing = Task.Run(Write);
        else folder.Dispose();
    }

    void Tell(string text)
    {
        news.Add(text);
        world.Log.Warn(text);
    }

    /// <summary>Finds the newest state that can be read. A newer one that stays where it is must not be written over.</summary>
    StoredWorld? Read()
    {
        StoredWorld? found = null;
        var broken = new List<string>();
        long until = Environment.TickCount64 + MostWaitMs;
        foreach (string file in folder.States.ToList())
            try
            {
                found = WaitFor(StoredWorld.Read, file, until);
                break;
            }
            catch (Exception error)
            {
                world.Log.Warn($"{file} cannot be read: {error.Message}");
                if (!IsClosed(error)) broken.Add(file);
                else Obstacle ??= (error is IOException ? "Another program seems to hold the file " : "The game may not read the file ")
                    + Path.GetFileName(file);
            }

        string? aside = null;
        foreach (string file in broken)
        {
            if (Obstacle != null) break;
            aside = Try(it => WaitFor(folder.SetAside, it, until), file);
            if (aside == null) Obstacle = $"The file {Path.GetFileName(file)} is broken, and nothing can move it away";
        }

        string goesOn = found == null ? "A new one begins" : $"It goes on from {found.At.ToLocalTime():d MMMM, HH:mm}";
        if (Obstacle != null)
            Tell($"{Obstacle}, so your world could not be opened as you left it. {goesOn}, but nothing that you do now will be kept. "
                + "The file stays as it is, for the next time that you start the game.");
        else if (aside != null)
            Tell($"Your world could not be read as you left it. {goesOn}. The file that is broken was kept as {aside}.");
        return found;
    }

    /// <summary>Uses a file, and waits for it while another program has it.</summary>
    T WaitFor<T>(Func<string, T> use, string file, long until)
    {
        while (true)
            try { return use(file); }
            catch (Exception error) when (IsClosed(error) && Environment.TickCount64 < until && !end.IsCancellationRequested)
            {
                end.Token.WaitHandle.WaitOne(PauseMs);
            }
    }

    /// <summary>Whether the system refused a file, which says nothing about what is in it.</summary>
    static bool IsClosed(Exception error) => error is IOException or UnauthorizedAccessException;

    /// <summary>Gives a file another name, or a copy; returns that name, or null if it cannot be done.</summary>
    string? Try(Func<string, string> keep, string file)
    {
        try { return keep(file); }
        catch (Exception error) when (IsClosed(error))
        {
            world.Log.Warn($"{file} cannot be moved or copied: {error.Message}");
            return null;
        }
    }

    void Take(StoredWorld state)
    {
        world.GoOnFrom(state.Time, DateTime.UtcNow - state.At, state.LastNumber);
        world.Accounts.Read(state.Accounts);
        foreach (var (name, piece) in state.Pieces)
            if (world.Kept.All(holder => holder.Name != name)) unknown[name] = piece;
        var broken = world.Kept.Where(holder => state.Pieces.TryGetValue(holder.Name, out var piece) && !Takes(holder, piece)).ToList();
        string? problem = broken.Count > 0
            ? $"Some of your world could not be read: {string.Join(", ", broken.Select(holder => holder.Name))}."
            : state.Version > StoredWorld.Newest
                ? "A newer version of the game has saved this world, and this one knows only a part of it." : null;
        if (problem == null) return;
        if (Obstacle != null) Tell(problem);                // it stays as it is anyway
        else if (Try(folder.Copy, folder.States.First()) is { } copy) Tell($"{problem} As it was, it was copied to {copy}.");
        else
        {
            Obstacle = "This world could not be copied";
            Tell($"{problem} It cannot be copied either. So it stays as it was, and nothing that you do now will be kept.");
        }
    }

    bool Takes(IKept holder, JToken piece)
    {
        try { holder.Read(piece, problem => world.Log.Warn($"{holder.Name}: {problem}")); }
        catch (Exception error)
        {
            world.Log.Warn($"The {holder.Name} of the world cannot be read: {error}");
            return false;
        }
        return true;
    }

    async Task Write()
    {
        for (bool isLast = false; !isLast;)
        {
            await ((Task)hurry.WaitAsync(pause, end.Token)).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
            isLast = end.IsCancellationRequested;           // asked before the state is taken, so that nothing comes after it
            List<Action<bool>> those = [];
            long last = 0;
            int count = 0;
            try
            {
                var state = await world.Clock.Ask(() =>
                {
                    (those, waiting, last, count) = (waiting, [], asked, changes.Count);
                    return Now();
                });
                if (fails || !state.IsLike(written)) folder.Write(state.Write);
                written = state;
                if (fails) TellAll("Your world is saved again.");
                fails = false;
            }
            catch (Exception error)
            {
                if (!fails)
                {
                    world.Log.Warn($"The world cannot be saved: {error.Message}");
                    TellAll(CannotWrite);
                }
                fails = true;
            }
            bool isWritten = !fails;
            world.Clock.Post(() =>
            {
                if (!isWritten)
                {
                    // What has changed while it was written may rest on what is refused.
                    foreach (var takeBack in Enumerable.Reverse(changes)) takeBack();
                    (those, waiting, last, count) = ([.. those, .. waiting], [], asked, changes.Count);
                }
                changes.RemoveRange(0, count);
                foreach (var one in those) one(isWritten);
                Interlocked.Exchange(ref tried, last);
            });
        }
    }

    void TellAll(string text) => world.Clock.Post(() =>
    {
        // Who is only just arriving hears the news then.
        foreach (var hero in world.Heroes.Values.Where(hero => hero.Area != null)) Talking.Notice(hero, text);
    });

    /// <summary>The state between two requests.</summary>
    StoredWorld Now() => new(StoredWorld.Newest, WorldClock.Now, DateTime.UtcNow, world.LastNumber, world.Accounts.Store(),
        world.Kept.Select(it => KeyValuePair.Create(it.Name, it.Write())).Concat(unknown).ToDictionary());

    /// <summary>Writes the last changes.</summary>
    public void Dispose()
    {
        end.Cancel();
        writing?.Wait(PatienceMs);
        folder.Dispose();
    }
}
