using System.Runtime.InteropServices;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Physics;

/// <summary>Calls the <see cref="ITrigger"/> callbacks after each fixed step.</summary>
static class Triggers
{
    /// <summary>Thousands of triggers in one place would fill the memory. A crowd in front of an exit has some hundred.</summary>
    const int MostPairs = 20_000;

    enum Change { Enter, Stay, Exit }

    static readonly List<(Collider Trigger, Collider Other)> Pairs = [];
    static readonly HashSet<(Collider Trigger, Collider Other)> Touching = [];
    static readonly List<(Change Change, Collider Trigger, Collider Other)> News = [];
    static readonly List<(Rect Bounds, Collider It)> Carried = [], Heard = [];

    public static void Reset()
    {
        Pairs.Clear();
        Touching.Clear();
        News.Clear();
    }

    /// <summary>Drops all pairs with this collider, without calling Exit.</summary>
    public static void Forget(Collider it)
    {
        for (int i = Pairs.Count - 1; i >= 0; i--)
        {
            if (Pairs[i].Trigger != it && Pairs[i].Other != it) continue;
            Touching.Remove(Pairs[i]);
            Pairs.RemoveAt(i);
        }
    }

    public static void Step(List<Collider> colliders)
    {
        Carried.Clear();
        Heard.Clear();
        for (int i = 0; i < colliders.Count; i++)
        {
            var it = colliders[i];
            if (it.Body == null) continue;
            Carried.Add((it.Bounds, it));
            if (it.IsHeard) Heard.Add((it.Bounds, it));
        }
        FollowPairs();
        for (int i = 0; i < colliders.Count; i++)
            if (colliders[i].IsTrigger) Meet(colliders[i], colliders[i].IsHeard ? Carried : Heard);
        for (int i = 0; i < News.Count; i++)
        {
            var (change, trigger, other) = News[i];
            if (!trigger.IsRunning || !other.IsRunning) continue;
            if (change != Change.Exit && !Touching.Contains((trigger, other))) continue;
            Tell(change, trigger, other);
            Tell(change, other, trigger);
        }
        News.Clear();
    }

    static bool CanMeet(Collider trigger, Collider other) =>
        trigger.IsTrigger && other.Body != null && other.Body != trigger.Body;

    static void FollowPairs()
    {
        int kept = 0;
        for (int i = 0; i < Pairs.Count; i++)
        {
            var (trigger, other) = Pairs[i];
            bool stays = CanMeet(trigger, other);
            if (stays && FrameShare.HasTime(trigger))
            {
                stays = trigger.Shape.Overlaps(other.Shape);
                News.Add((stays ? Change.Stay : Change.Exit, trigger, other));
            }
            if (stays) Pairs[kept++] = Pairs[i];
            else Touching.Remove(Pairs[i]);
        }
        Pairs.RemoveRange(kept, Pairs.Count - kept);
    }

    static void Meet(Collider trigger, List<(Rect Bounds, Collider It)> others)
    {
        if (others.Count == 0 || Pairs.Count >= MostPairs) return;
        var bounds = trigger.Bounds;
        foreach (ref readonly var entry in CollectionsMarshal.AsSpan(others))
        {
            if (!bounds.Overlaps(entry.Bounds)) continue;
            var other = entry.It;
            if (!CanMeet(trigger, other)) continue;
            // Two triggers on bodies would be reported twice.
            if (Touching.Contains((trigger, other)) || Touching.Contains((other, trigger))
                || !FrameShare.HasTime(trigger) || !trigger.Shape.Overlaps(other.Shape)) continue;
            Touching.Add((trigger, other));
            Pairs.Add((trigger, other));
            News.Add((Change.Enter, trigger, other));
        }
    }

    static void Tell(Change change, Collider to, Collider other)
    {
        if (!to.IsRunning) return;
        var components = to.Object.ComponentArray;
        for (int i = 0; i < components.Length; i++)
        {
            if (components[i] is not ITrigger listener || components[i].IsDead) continue;
            try
            {
                if (change == Change.Enter) listener.Enter(other);
                else if (change == Change.Stay) listener.Stay(other);
                else listener.Exit(other);
            }
            catch (Exception error) { Host.Report(components[i], $"trigger {other.Object.Name}", error); }
        }
    }
}
