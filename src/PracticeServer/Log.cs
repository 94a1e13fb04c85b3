namespace Everglow.PracticeServer;

/// <summary>Log lines of the server; what would repeat is said once.</summary>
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
