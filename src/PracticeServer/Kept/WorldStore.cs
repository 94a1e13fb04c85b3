namespace Everglow.PracticeServer;

/// <summary>Keeps the state of a world in its folder: reads it at the start, and writes it in the background after changes.</summary>
sealed class WorldStore(GameWorld world, WorldFolder folder, TimeSpan pause) : IDisposable
{
    const int PatienceMs = 10_000;

    readonly CancellationTokenSource end = new();
    readonly List<string> news = [];

    /// <summary>What other games have kept, and this one does not know.</summary>
    readonly Dictionary<string, JToken> unknown = [];
    StoredWorld? written;
    Task? writing;
    bool fails;

    /// <summary>What players should know about their world, in plain words.</summary>
    public IEnumerable<string> News => fails ? [.. news, CannotWrite] : news;

    const string CannotWrite = "Your world cannot be saved at the moment. Perhaps the disk is full? Play on: it is tried again and again.";

    /// <summary>Whether another server has the world open, so that this one forgets everything.</summary>
    public bool IsElsewhere { get; private set; }

    /// <summary>Takes up the stored state, after the files of the world are read, and keeps it from now on.</summary>
    public void Open()
    {
        if (end.IsCancellationRequested) return;
        if (!folder.Open())
        {
            IsElsewhere = true;
            Tell("This world is open already, in another game. Here you play in a new one, and nothing of it will be kept.");
            return;
        }
        if (Read() is { } state) Take(state);
        writing = Task.Run(Write);
    }

    void Tell(string text)
    {
        news.Add(text);
        world.Log.Warn(text);
    }

    StoredWorld? Read()
    {
        string? aside = null;
        StoredWorld? found = null;
        foreach (string file in folder.States.ToList())
            try
            {
                found = StoredWorld.Read(file);
                break;
            }
            catch (Exception error)
            {
                world.Log.Warn($"{file} cannot be read: {error.Message}");
                aside = Aside(folder.SetAside, file);
            }
        if (aside != null)
            Tell("Your world could not be read as you left it. "
                + (found == null ? "A new one begins. " : $"It goes on from {found.At.ToLocalTime():d MMMM, HH:mm}. ")
                + $"The file that is broken was kept as {aside}.");
        return found;
    }

    static string Aside(Func<string, string> keep, string file)
    {
        try { return keep(file); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { return Path.GetFileName(file); }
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
        if (problem != null) Tell($"{problem} As it was, it was copied to {Aside(folder.Copy, folder.States.First())}.");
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
            await Task.Delay(pause, end.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
            isLast = end.IsCancellationRequested;           // asked before the state is taken, so that nothing comes after it
            try
            {
                var state = await world.Clock.Ask(Now);
                if (state.IsLike(written)) continue;
                folder.Write(state.Write);
                written = state;
                if (fails) TellAll("Your world is saved again.");
                fails = false;
            }
            catch (Exception error)
            {
                if (fails) continue;
                fails = true;
                world.Log.Warn($"The world cannot be saved: {error.Message}");
                TellAll(CannotWrite);
            }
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
