using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Scene;

/// <summary>
/// Stops what makes, calls or switches on itself, alone or in a circle, before the stack, the memory or the frame has no end. In the
/// game's own content about eight such calls lie in each other, a frame has some hundred, and all of them take some milliseconds.
/// </summary>
static class CallDepth
{
    const int Most = 32, MostInFrame = 100_000;
    /// <summary>How many copies of a template may hold one more.</summary>
    const int MostInside = 2;
    /// <summary>A game with a hundred players has less than a fifth of them.</summary>
    const int MostObjects = 100_000;
    /// <summary>Megabytes of the whole game, and those that one copy may need. The largest town needs less than a tenth of them.</summary>
    const int MostMemory = 800, MostForCopy = 256;

    [ThreadStatic] static int depth, calls, frame;

    /// <summary>Begins a call that a component receives; each one that is allowed ends with <see cref="Leave"/>.</summary>
    public static bool TryEnter(Component it)
    {
        if (TryEnter()) return true;
        Tell(it.Object, it);
        return false;
    }

    /// <summary>The same for an object that is switched on or off.</summary>
    public static bool TryEnter(SceneObject it)
    {
        if (TryEnter()) return true;
        Tell(it, it.ComponentArray.Length > 1 ? it.ComponentArray[1] : null);
        return false;
    }

    /// <summary>The same for a new copy.</summary>
    /// <param name="levels">How deep its tree is.</param>
    /// <exception cref="EndlessException">It may not be made.</exception>
    public static void EnterCopy(string name, Template.Origin? origin, Transform? parent, int levels)
    {
        if (parent != null && parent.Level + levels > Transform.MostLevels)
            throw new EndlessException($"'{name}' is not made: it would lie more than {Transform.MostLevels} levels deep");
        bool isOfArchive = origin is { IsForArchives: true };
        if (isOfArchive && Host.Current.ObjectCount > MostObjects)
            throw new EndlessException($"'{name}' is not made: there are more than {MostObjects} objects");
        if (isOfArchive && UsedMemory.Exceeds(MostMemory)) throw new EndlessException($"'{name}' is not made: the memory is full");
        // It may take its time, and make the next one in a later frame.
        if (isOfArchive && origin!.CountAbove(parent) >= MostInside || !TryEnter())
            throw new EndlessException($"'{name}' makes itself without end, and is stopped");
    }

    /// <summary>Ends a copy for archives that would fill the memory alone.</summary>
    /// <param name="before">What this thread had used until it was begun.</param>
    /// <exception cref="EndlessException">It may not go on.</exception>
    public static void CheckCopy(string name, long before)
    {
        if (GC.GetAllocatedBytesForCurrentThread() - before >> 20 > MostForCopy)
            throw new EndlessException($"'{name}' is not made: it needs more than {MostForCopy} MB");
    }

    public static void Leave() => depth--;

    static bool TryEnter()
    {
        int now = Host.Current.Clock.Frame;
        if (frame != now) (frame, calls) = (now, 0);
        // The first one is always let in, or an archive could keep the rest of the game from hiding what it shows.
        if (depth > 0 && (depth >= Most || ++calls > MostInFrame)) return false;
        depth++;
        return true;
    }

    static void Tell(SceneObject it, Component? component)
    {
        string place = component == null ? it.Path : Host.PlaceOf(component);
        if (Host.Current.Stopped.Add(place)) Log.Error($"{place} starts itself without end, and is stopped");
    }
}

/// <summary>Ends the callback that would go on without end.</summary>
sealed class EndlessException(string message) : Exception(message);
