namespace Everglow.Core;

/// <summary>Tells what servers send that makes no sense: as much as anybody could read, and never a whole message.</summary>
static class Complaints
{
    const int MostInASecond = 20, Longest = 300;
    static readonly Lock gate = new();
    static long second;
    static int count;

    /// <summary>Each connection may be complained about anew.</summary>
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
