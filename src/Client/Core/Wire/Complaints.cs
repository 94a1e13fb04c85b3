namespace Everglow.Core;

/// <summary>Logs server messages that make no sense: only as many as a developer can read, and never a whole message.</summary>
static class Complaints
{
    const int MostInASecond = 20, Longest = 300;
    static readonly Lock gate = new();
    static long second;
    static int count;

    /// <summary>Each new connection may log its own.</summary>
    public static void Begin()
    {
        lock (gate) count = 0;
    }

    public static void Tell(string text, bool isError = true)
    {
        lock (gate)
        {
            if (Environment.TickCount64 / 1000 is var now && now != second) (second, count) = (now, 0);
            if (++count > MostInASecond) return;
        }
        if (text.Length > Longest) text = text[..Longest] + "…";
        if (isError) Log.Error(text);
        else Log.Warning(text);
    }
}
