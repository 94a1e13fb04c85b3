/*
 * Answers point, line, circle, box and overlap queries about the colliders that are present, and
 * runs the physics in each fixed step. Join clears the shared state and registers two callbacks;
 * the fixed one finds the body of each collider before Bodies and Triggers step. Queries with a
 * span take their candidates from On, test their shapes and store matches through Put, so they
 * return how many hits were stored, at most the span's length. The cached lists and the probe are
 * static and reused, so queries must not run in parallel.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Physics;

/// <summary>Queries for colliders, at their current positions.</summary>
public static class Colliders
{
    static readonly List<Collider> Present = [];
    static readonly Shape Probe = new();
    /// <summary>
    /// The list for each mask, stamped with the values of changes and LayerVersion it was built at.
    /// If either differs later, On fills the same list again.
    /// </summary>
    static readonly Dictionary<uint, ((int, int) At, List<Collider>? All)> ByMask = [];
    /// <summary>
    /// ownersAt is the BranchVersion at which the owners were last found, or -1 if the next fixed
    /// step must find them again.
    /// </summary>
    static int ownersAt = -1, changes;

    /// <summary>Whether rays and circles report a collider in which they start.</summary>
    public static bool HitFromInside { get; set; } = true;

    internal static void Join(Host host)
    {
        Present.Clear();
        ByMask.Clear();
        Bodies.Reset();
        Triggers.Reset();
        (HitFromInside, ownersAt) = (true, -1);
        host.At(FrameStep.Input, static () =>
        {
            var host = Host.Current;
            double rest = host.FixedRest + host.Clock.Delta, step = host.Clock.FixedDelta;
            // With a step of 0.02, a rest of 0.004 and a frame of 0.01 give a share of 0.7; once a
            // whole step is due it is 1. The 1e-6 absorbs rounding.
            Bodies.BeginFrame(rest >= step - 1e-6 ? 1 : (float)(rest / step));
        });
        host.At(FrameStep.Fixed, static () =>
        {
            var host = Host.Current;
            float step = host.Clock.FixedDelta;
            // Must come first, because the two steps below rely on each collider's Body.
            FindOwners();
            Bodies.Step(Present, step);
            Triggers.Step(Present);
            // Runs only when the time that is left no longer fills another step.
            if (host.FixedRest < step - 1e-6) Bodies.EndSteps((float)Math.Max(host.FixedRest / step, 0));
        });
    }

    internal static void Add(Collider it)
    {
        Present.Add(it);
        changes++;
        // While ownersAt is -1 this can wait, since FindOwners will then set the body of all
        // colliders.
        if (ownersAt >= 0) it.Body = OwnerOf(it);
    }

    internal static void Remove(Collider it)
    {
        Present.Remove(it);
        changes++;
        Triggers.Forget(it);
        Leave(it);
    }

    /// <summary>Detaches a body's colliders.</summary>
    internal static void LeaveBody(RigidBody body)
    {
        for (int i = 0; i < Present.Count; i++)
            if (Present[i].Body == body) Leave(Present[i]);
    }

    static void Leave(Collider it)
    {
        // The solid has to take its fixtures out of the physics library before the last reference
        // to it here is dropped.
        it.Solid?.Leave();
        (it.Solid, it.Body) = (null, null);
    }

    internal static void ForgetOwners() => ownersAt = -1;

    static void FindOwners()
    {
        if (ownersAt == Host.Current.BranchVersion) return;
        ownersAt = Host.Current.BranchVersion;
        for (int i = 0; i < Present.Count; i++) Present[i].Body = OwnerOf(Present[i]);
    }

    static RigidBody? OwnerOf(Collider it)
    {
        // Starts at the collider's own object and climbs, so the nearest running body wins and a
        // stopped one is passed over.
        for (var at = it.Transform; at != null; at = at.Parent)
            if (at.Object.Get<RigidBody>() is { IsRunning: true } body) return body;
        return null;
    }

    /// <summary>Those on some layers. Most queries ask for few of them, again and again.</summary>
    static List<Collider> On(uint mask)
    {
        // This ref is valid only while no entry is added to the dictionary, and nothing adds one
        // before the write below. Callers get the cached list itself and must not change it.
        ref var known = ref CollectionsMarshal.GetValueRefOrAddDefault(ByMask, mask, out _);
        var now = (changes, Host.Current.LayerVersion);
        if (known.All != null && known.At == now) return known.All;
        var all = known.All ?? [];
        known = (now, all);
        all.Clear();
        // Layer 3 gives the bit 8, so a mask of 10 takes it and a mask of 5 does not. The list
        // keeps the order of Present.
        foreach (var it in Present)
            if ((1u << it.Object.Layer & mask) != 0) all.Add(it);
        return all;
    }

    /// <summary>The collider at a point; if there are several, the one nearest to the viewer.</summary>
    public static Collider? At(Vector2 world, uint mask = uint.MaxValue)
    {
        Collider? best = null;
        foreach (var it in On(mask))
            if (it.Contains(world) && (best == null || IsNearer(it, best))) best = it;
        return best;
    }

    static bool IsNearer(Collider a, Collider b)
    {
        // A smaller Z is nearer to the viewer; at equal Z the one earlier in the tree wins.
        int depth = a.Transform.WorldPosition.Z.CompareTo(b.Transform.WorldPosition.Z);
        return depth < 0 || (depth == 0 && IsBefore(a, b));
    }

    static bool IsBefore(Collider a, Collider b) => a.Transform.TreeOrder < b.Transform.TreeOrder;

    /// <summary>Every collider at a point, the nearest to the viewer first.</summary>
    public static int AllAt(Vector2 world, Span<Hit> into, QueryFilter filter = default)
    {
        int count = 0;
        foreach (var it in On(filter.Mask))
            if (filter.Takes(it) && it.Contains(world)) Put(into, ref count, new(it, world, default, 0), true);
        return count;
    }

    /// <summary>Colliders along a line, the nearest first. A line without length finds what is at that point.</summary>
    public static int Ray(Vector2 from, Vector2 to, Span<Hit> into, QueryFilter filter = default) => Circle(from, 0, to, into, filter);

    /// <summary>Colliders that a moving circle hits, the nearest first.</summary>
    public static int Circle(Vector2 from, float radius, Vector2 to, Span<Hit> into, QueryFilter filter = default)
    {
        int count = 0;
        foreach (var it in On(filter.Mask))
        {
            if (!filter.Takes(it) || !it.Shape.Cast(from, to, radius, out float share, out var point, out var normal)) continue;
            // Share 0 means that it started inside. A query without length ignores HitFromInside,
            // as it can find only what is at its start.
            if (share > 0 || HitFromInside || from == to) Put(into, ref count, new(it, point, normal, share), false);
        }
        return count;
    }

    /// <summary>Colliders that a rotated rectangle overlaps, in tree order.</summary>
    public static int Box(Vector2 center, Vector2 size, float turn, Span<Hit> into, QueryFilter filter = default)
    {
        // Turns the box around its own center and then moves it; the other order would swing it
        // around the world's origin.
        Probe.SetBox(Matrix3x2.CreateRotation(turn * Core.Num.Radians) * Matrix3x2.CreateTranslation(center), Vector2.Zero, size);
        return Overlapping(Probe, null, center, into, filter);
    }

    /// <summary>Colliders that overlap the given one, in tree order.</summary>
    public static int Touching(Collider it, Span<Hit> into, QueryFilter filter = default) =>
        Overlapping(it.Shape, it, it.Bounds.Center, into, filter);

    static int Overlapping(Shape shape, Collider? except, Vector2 center, Span<Hit> into, QueryFilter filter)
    {
        int count = 0;
        foreach (var it in On(filter.Mask))
        {
            if (it != except && filter.Takes(it) && shape.Overlaps(it.Shape))
                Put(into, ref count, new(it, it.Closest(center), default, 0), false);
        }
        return count;
    }

    /// <summary>Inserts a hit in sorted order; when the span is full the last one is dropped.</summary>
    static void Put(Span<Hit> into, ref int count, in Hit hit, bool byDepth)
    {
        // Searches from the end, so equal hits keep their order of arrival. If a full span of 3
        // has the shares 0.1, 0.4 and 0.6, a new 0.2 goes to index 1, 0.4 moves to index 2 and 0.6
        // is lost.
        int at = count;
        while (at > 0 && Precedes(hit, into[at - 1], byDepth)) at--;
        // True if the hit comes after all those in a full span, and also for an empty span.
        if (at == into.Length) return;
        if (count < into.Length) count++;
        into[at..(count - 1)].CopyTo(into[(at + 1)..]);
        into[at] = hit;
    }

    static bool Precedes(in Hit hit, in Hit other, bool byDepth) =>
        byDepth ? IsNearer(hit.Collider, other.Collider)
        : hit.Share < other.Share || hit.Share == other.Share && IsBefore(hit.Collider, other.Collider);
}
