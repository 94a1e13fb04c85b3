namespace Everglow.Core;

/// <summary>One stay in the world, from the sign-in to its end. Whoever keeps something for that long says here how it is forgotten.</summary>
public static class Visit
{
    static readonly List<Action> ends = [];

    /// <summary>Raised when the player is known, so that everybody can show what concerns him.</summary>
    public static Signal Began { get; } = new();

    /// <summary>Called by the static constructor of the value's owner.</summary>
    public static void AtEnd(Action forget)
    {
        lock (ends) ends.Add(forget);
    }

    /// <summary>Forgets the player, the world and all that was known of them.</summary>
    public static void End()
    {
        Action[] all;
        lock (ends) all = [.. ends];
        foreach (var forget in all)
        {
            try { forget(); }
            catch (Exception error) { Log.Error($"something of the last visit stays: {error}"); }
        }
    }
}
