using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Scene;

/// <summary>
/// Gives everything that archives bring a share of each frame's time. What uses it up again and again is switched off, the costliest first.
/// </summary>
/// <remarks>
/// As long as frames are short, only their length is measured. From a long one on, each call of an archive's component is measured too.
/// What counts is the work of the processor, so a busy machine switches nothing off.
/// </remarks>
static class FrameShare
{
    /// <summary>Seconds of a frame. A town with a hundred players needs less than a thirtieth of it.</summary>
    const double Share = 0.05;
    /// <summary>Seconds after which a frame counts as long before its end, and after which the rest of it does without archives.</summary>
    const double LongSoFar = 0.25, MostInFrame = 0.5;
    /// <summary>How many seconds more than their share several frames may take together.</summary>
    const double MostOver = 1.5;
    /// <summary>For how many frames after a long one calls are measured.</summary>
    const int FramesWatched = 60;
    /// <summary>Every how many calls the length of the present frame is looked at; a power of two.</summary>
    const int Glance = 16;
    /// <summary>What <see cref="Begin"/> returns for a call that has to wait for another frame.</summary>
    public const long Later = -1;

    static readonly Dictionary<Component, long> Costs = [];
    /// <summary>Of what some had to be switched off before.</summary>
    static readonly HashSet<(Template.Origin, Type)> Blamed = [];
    static Component? payer;
    static int left, inARow, longFrames, calls;
    static long spent, cameAt;
    static double over, worked;

    public static void Join(Host host)
    {
        Forget();
        Blamed.Clear();
        (payer, left, longFrames, spent, over) = (null, 0, 0, 0, 0);
        (worked, cameAt) = (ProcessorTime.Now, Stopwatch.GetTimestamp());
    }

    static void Forget()
    {
        Costs.Clear();
        inARow = 0;
    }

    /// <summary>Begins a call of a component. What it calls in turn belongs to it.</summary>
    /// <returns>What <see cref="End"/> needs, or <see cref="Later"/>.</returns>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static long Begin(Component it) => left == 0 && (++calls & Glance - 1) != 0 ? 0 : Measure(it);

    static long Measure(Component it)
    {
        if (left == 0)
        {
            if (Stopwatch.GetTimestamp() - cameAt < LongSoFar * Stopwatch.Frequency) return 0;
            left = FramesWatched;
        }
        if (payer != null || !it.Callbacks.MayBeSwitchedOff || !it.Object.IsOfArchive) return 0;
        if (!HasTime(it)) return Later;
        payer = it;
        return Stopwatch.GetTimestamp();
    }

    /// <summary>Whether there is time left in this frame for one more call of a component.</summary>
    public static bool HasTime(Component it)
    {
        if (spent <= MostInFrame * Stopwatch.Frequency || !it.Callbacks.MayBeSwitchedOff || !it.Object.IsOfArchive) return true;
        Costs.TryAdd(it, 0);
        return false;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static void End(long began)
    {
        if (began > 0) Charge(Stopwatch.GetTimestamp() - began);
    }

    static void Charge(long time)
    {
        CollectionsMarshal.GetValueRefOrAddDefault(Costs, payer!, out _) += time;
        spent += time;
        payer = null;
    }

    /// <summary>Called at the end of each frame.</summary>
    public static void EndFrame()
    {
        double workedBefore = worked;
        long cameBefore = cameAt;
        (worked, cameAt, payer) = (ProcessorTime.Now, Stopwatch.GetTimestamp(), null);
        double work = worked - workedBefore;
        if (left > 0) Settle(Math.Min(work * Stopwatch.Frequency / Math.Max(cameAt - cameBefore, 1), 1));
        if (work > Share) left = FramesWatched;
        else if (left > 0) left--;
    }

    /// <param name="part">The part of the frame in which the processor has worked for the game.</param>
    static void Settle(double part)
    {
        double used = spent * part / Stopwatch.Frequency;
        spent = 0;
        over = Math.Max(over + used - Share, 0);
        if (over == 0) longFrames = 0;
        if (used > Share)
        {
            inARow++;
            // Something large may need one such frame to begin.
            if (++longFrames < 2 || over < MostOver) return;
            SwitchOff(Share / 2 * inARow * Stopwatch.Frequency / part);
            over = MostOver / 2;
        }
        Forget();
    }

    /// <summary>Switches off what takes most, alone or with its like, until the others fit. The second time all of its like go.</summary>
    static void SwitchOff(double room)
    {
        var kinds = Costs.Where(static cost => !cost.Key.IsDead)
            .GroupBy(static cost => (cost.Key.Object.Origin!, cost.Key.GetType()), static (which, all) => new Kind(which, [.. all]))
            .OrderByDescending(static kind => kind.Sum).ToList();
        double all = kinds.Sum(static kind => kind.Sum);
        string? first = null;
        int others = -1;
        foreach (var kind in kinds)
        {
            if (all <= room) break;
            bool isFirst = Blamed.Add(kind.Which);
            foreach (var (it, cost) in kind.Members)
            {
                if (all <= room && isFirst) break;
                first ??= Host.PlaceOf(it);
                it.Object.Origin!.SwitchOffForGood(it);
                it.SwitchOffForGood();
                all -= cost > 0 ? cost : kind.Average;
                others++;
            }
        }
        if (first == null) return;
        Log.Error($"{first}{(others > 0 ? $" and {others} more" : "")} took too much time again and again, and will stay switched off");
    }

    /// <summary>Components of one class from one copy of a template.</summary>
    sealed class Kind((Template.Origin Origin, Type Type) which, List<KeyValuePair<Component, long>> all)
    {
        /// <summary>What those take that had no turn yet is not known, but they are alike.</summary>
        public readonly double Average = all.Sum(static cost => cost.Value) / Math.Max(all.Count(static cost => cost.Value > 0), 1.0);

        public (Template.Origin, Type) Which => which;
        public double Sum => Average * all.Count;
        /// <summary>The costliest first.</summary>
        public IEnumerable<KeyValuePair<Component, long>> Members => all.OrderByDescending(static cost => cost.Value);
    }
}
