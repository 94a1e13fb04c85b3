namespace Everglow.Engine.Platform;

/// <summary>The memory that the game's objects and texts take. A visit to a crowded town needs some hundred megabytes.</summary>
public static class UsedMemory
{
    /// <summary>How long, and for how many more bytes, the last clearing counts.</summary>
    const long Pause = 10_000, MostNew = 200L << 20;

    static long clearedAt = -Pause, used;

    /// <summary>Much may be unused from now on.</summary>
    public static void Forget() => clearedAt = -Pause;

    /// <summary>Whether it is more than that, without what is not used any more.</summary>
    public static bool Exceeds(int megabytes)
    {
        long most = (long)megabytes << 20, all = GC.GetTotalMemory(false);
        if (all < most) return false;
        long now = Environment.TickCount64;
        if (now - clearedAt >= Pause || all - used > MostNew)
        {
            GC.Collect();
            (clearedAt, used) = (now, GC.GetTotalMemory(false));
        }
        return used >= most;
    }
}
