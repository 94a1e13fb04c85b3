namespace Everglow.Engine.Platform;

/// <summary>The memory that the game's objects and texts take. A visit to a crowded town needs some hundred megabytes.</summary>
public static class UsedMemory
{
    /// <summary>How long, and for how many more bytes, the last clearing counts, and the last look.</summary>
    const long Pause = 10_000, MostNew = 200L << 20, Glance = 100, MostUnseen = 8L << 20;

    static long clearedAt = -Pause, used, seenAt = -Glance, madeUntil, all;

    /// <summary>Much may be unused from now on.</summary>
    public static void Forget() => (clearedAt, seenAt) = (-Pause, -Glance);

    /// <summary>Whether it is more than that, without what is not used any more. For the main thread.</summary>
    public static bool Exceeds(int megabytes)
    {
        long most = (long)megabytes << 20, now = Environment.TickCount64, made = GC.GetAllocatedBytesForCurrentThread();
        if (now - seenAt >= Glance || Math.Abs(made - madeUntil) >= MostUnseen)
            (seenAt, madeUntil, all) = (now, made, GC.GetTotalMemory(false));
        if (all < most) return false;
        if (now - clearedAt >= Pause || all - used > MostNew)
        {
            GC.Collect();
            (clearedAt, used) = (now, GC.GetTotalMemory(false));
            all = used;
        }
        return used >= most;
    }
}
