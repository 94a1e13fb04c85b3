namespace Everglow.Social;

/// <summary>The lines that the player has sent, with the present draft at the end.</summary>
public sealed class ChatHistory
{
    const int Most = 30;

    readonly List<string> cmdHistory = [];
    string currentDraft = "";
    int cmdIndex;

    /// <summary>Adds a line as the newest, and removes an older copy of it.</summary>
    public void Add(string line)
    {
        cmdHistory.Remove(line);
        cmdHistory.Add(line);
        if (cmdHistory.Count > Most) cmdHistory.RemoveAt(0);
        Rest();
    }

    /// <summary>Goes back to the end of the history.</summary>
    public void Rest() => (currentDraft, cmdIndex) = ("", cmdHistory.Count);

    public void Clear()
    {
        cmdHistory.Clear();
        Rest();
    }

    /// <summary>The previous line; called first, it stores the present draft.</summary>
    public string Back(string written)
    {
        if (cmdHistory.Count == 0) return written;
        if (cmdIndex == cmdHistory.Count) currentDraft = written;
        cmdIndex = cmdIndex > 0 ? cmdIndex - 1 : currentDraft != "" ? cmdHistory.Count : cmdHistory.Count - 1;
        return Shown;
    }

    /// <summary>The next line, and the draft after the newest; null after the draft.</summary>
    public string? Forward()
    {
        if (cmdIndex == cmdHistory.Count) return null;
        cmdIndex++;
        return Shown;
    }

    string Shown => cmdIndex >= 0 && cmdIndex < cmdHistory.Count ? cmdHistory[cmdIndex] : currentDraft;
}
