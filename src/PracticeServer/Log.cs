namespace Everglow.PracticeServer;

/// <summary>The server's log; repeated messages are written once.</summary>
/// <param name="warn">Gets what has gone wrong with a world; null if all goes to one place.</param>
sealed class Log(Action<string>? write, Action<string>? warn = null)
{
    readonly HashSet<string> said = [];

    public void Say(string line) => write?.Invoke(line);

    public void Warn(string line) => (warn ?? write)?.Invoke(line);

    public void Once(string line)
    {
        lock (said)
            if (said.Count > 10_000 || !said.Add(line)) return;
        Say(line);
    }
}
