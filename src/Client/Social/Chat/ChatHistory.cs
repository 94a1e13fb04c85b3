namespace Everglow.Social;

/// <summary>The lines that the player has sent, with the present draft at the end.</summary>
public sealed class ChatHistory
{
    const int Most = 30;

    readonly List<string> lines = [];
    string draft = "";
    int at;

    /// <summary>Adds a line as the newest, and removes an older copy of it.</summary>
    public void Add(string line)
    {
        lines.Remove(line);
        lines.Add(line);
        if (lines.Count > Most) lines.RemoveAt(0);
        Rest();
    }

    /// <summary>Goes back to the end of the history.</summary>
    public void Rest() => (draft, at) = ("", lines.Count);

    public void Clear()
    {
        lines.Clear();
        Rest();
    }

    /// <summary>The previous line; called first, it stores the present draft.</summary>
    public string Back(string written)
    {
        if (lines.Count == 0) return written;
        if (at == lines.Count) draft = written;
        at = at > 0 ? at - 1 : draft != "" ? lines.Count : lines.Count - 1;
        return Shown;
    }

    /// <summary>The next line, and the draft after the newest; null after the draft.</summary>
    public string? Forward()
    {
        if (at == lines.Count) return null;
        at++;
        return Shown;
    }

    string Shown => at >= 0 && at < lines.Count ? lines[at] : draft;
}
