namespace Everglow.Social;

/// <summary>The lines that the player has sent, to be called back, with the one that is being written at the end.</summary>
public sealed class ChatHistory
{
    const int Most = 30;

    readonly List<string> lines = [];
    string draft = "";
    int at;

    /// <summary>Keeps a line as the newest, once.</summary>
    public void Add(string line)
    {
        lines.Remove(line);
        lines.Add(line);
        if (lines.Count > Most) lines.RemoveAt(0);
        Rest();
    }

    /// <summary>Forgets where the player was looking.</summary>
    public void Rest() => (draft, at) = ("", lines.Count);

    public void Clear()
    {
        lines.Clear();
        Rest();
    }

    /// <summary>The line before the one that is shown; before the oldest comes what is being written.</summary>
    public string Back(string written)
    {
        if (lines.Count == 0) return written;
        if (at == lines.Count) draft = written;
        at = at > 0 ? at - 1 : draft != "" ? lines.Count : lines.Count - 1;
        return Shown;
    }

    /// <summary>The line after the one that is shown; none after what is being written.</summary>
    public string? Forward()
    {
        if (at == lines.Count) return null;
        at++;
        return Shown;
    }

    string Shown => at >= 0 && at < lines.Count ? lines[at] : draft;
}
