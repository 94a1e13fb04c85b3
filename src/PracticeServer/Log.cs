namespace Everglow.PracticeServer;

/// <summary>The server's log; repeated messages are written once.</summary>
sealed class Log(Action<string>? write)
{
    readonly HashSet<string> said = [];

    public void Say(string line) => write?.Invoke(line);

    public void Once(string line)
    {
        lock (said)
            if (said.Count > 10_000 || !said.Add(line)) return;
        Say(line);
    }
}
