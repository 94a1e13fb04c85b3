namespace Everglow.Engine.Scene;

/// <summary>Has the garbage collector look through the younger objects before there are many of them.</summary>
/// <remarks>
/// It moves what stays, which takes 3 ms for each megabyte. When many players arrive, it would let 8 MB gather and then stop a frame for
/// them all.
/// </remarks>
sealed class Tidying
{
    const long Most = 3 << 20;
    int collections;
    bool isDue;

    public void Run()
    {
        // Not in the frame that the collector has just stopped, but in the next.
        if (isDue) GC.Collect(1, GCCollectionMode.Forced, true);
        isDue = false;
        if (collections == GC.CollectionCount(0)) return;
        collections = GC.CollectionCount(0);
        isDue = GC.GetGCMemoryInfo(GCKind.Ephemeral).GenerationInfo[1].SizeAfterBytes > Most;
    }
}
