namespace Everglow.PracticeServer;

/// <summary>Counts the messages of the game protocol. Who counts them in the game, too, knows whether any is on its way.</summary>
public sealed class Traffic
{
    int heard, told;

    /// <summary>Messages from players that have been dealt with.</summary>
    public int Heard => Volatile.Read(ref heard);
    /// <summary>Messages to players.</summary>
    public int Told => Volatile.Read(ref told);

    internal void Hear() => Interlocked.Increment(ref heard);
    internal void Tell() => Interlocked.Increment(ref told);
}
