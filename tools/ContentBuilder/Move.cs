using System.Numerics;

namespace Everglow.ContentBuilder;

/// <summary>A sequence of poses with their times, from 0 to 1.</summary>
/// <param name="ground">The distance that the ground moves backwards during the whole move.</param>
public sealed class Move(IReadOnlyList<(float At, Vector3[] Pose)> keys, bool loops, float ground, IReadOnlyList<float> hitTimes,
    Func<int, bool> isFoot)
{
    const float Lift = 0.22f, Highest = 46;     // height of a step: as a share of its length, and the maximum in pixels

    /// <summary>Moves feet that stay on the ground backwards with it.</summary>
    public void Hold()
    {
        for (int foot = 0; foot < keys[0].Pose.Length; foot++)
            if (isFoot(foot) && ground != 0)
                for (int i = 0, down = 0; i < 2 * keys.Count; i++)
                {
                    var (from, to) = (Key(i), Key(i + 1));
                    if (from.Pose[foot].Z > 0) down = 1;
                    else if (down > 0 && to.Pose[foot].Z <= 0) to.Pose[foot].Y = from.Pose[foot].Y - ground * (to.At - from.At);
                }
    }

    public Vector3[] At(float time)
    {
        int next = 0;
        while (next < keys.Count && keys[next].At <= time) next++;
        if (!loops && next == keys.Count) return keys[^1].Pose;
        var (before, from, to, after) = (Key(next - 2), Key(next - 1), Key(next), Key(next + 1));
        float share = (time - from.At) / (to.At - from.At);
        // A loop of several poses runs through them without stopping; otherwise each pose is a short stop.
        bool runs = loops && keys.Count > 2, hits = hitTimes.Any(hit => MathF.Abs(hit - to.At) < 0.03f);
        // An attack accelerates until it hits.
        float eased = hits ? MathF.Pow(share, 1.9f) : Ease(share);
        var joints = new Vector3[from.Pose.Length];
        for (int i = 0; i < joints.Length; i++)
            joints[i] = isFoot(i)
                ? ground != 0 ? Stride(i) : Step(from.Pose[i], to.Pose[i], hits ? Ease(MathF.Min(1, share * 1.25f)) : eased)
                : runs ? Through(Slope(before, from, to, i), from.Pose[i], to.Pose[i], Slope(from, to, after, i))
                : Vector3.Lerp(from.Pose[i], to.Pose[i], eased);
        return joints;

        Vector3 Through(Vector3 leaves, Vector3 a, Vector3 b, Vector3 arrives)
        {
            float t = share, length = to.At - from.At;
            return a * (1 + t * t * (2 * t - 3)) + b * (t * t * (3 - 2 * t))
                + (leaves * (t * (1 - t) * (1 - t)) - arrives * (t * t * (1 - t))) * length;
        }

        Vector3 Stride(int foot)
        {
            var (a, b) = (from.Pose[foot], to.Pose[foot]);
            var at = Through(Pace(before, from, to), a, b, Pace(from, to, after));
            return a.Z <= 0 && b.Z <= 0 ? new(at.X, float.Lerp(a.Y, b.Y, share), 0) : at with { Z = MathF.Max(at.Z, 0) };

            // A foot touches and leaves the ground at the ground's own speed.
            Vector3 Pace((float, Vector3[] Pose) a, (float, Vector3[] Pose) b, (float, Vector3[] Pose) c) =>
                b.Pose[foot].Z > 0 ? Slope(a, b, c, foot) : new(Slope(a, b, c, foot).X, -ground, 0);
        }
    }

    /// <summary>Lifts a foot that moves to another place.</summary>
    static Vector3 Step(Vector3 from, Vector3 to, float share)
    {
        float way = MathF.Abs(to.Y - from.Y), high = from.Z + to.Z > 0 || way < 1 ? 0 : MathF.Min(way * Lift + 8, Highest);
        // It is lifted before it moves, and lowered after it has arrived.
        float goes = Ease(Math.Clamp((share - 0.08f) / 0.84f, 0, 1));
        return new(float.Lerp(from.X, to.X, share), float.Lerp(from.Y, to.Y, high > 0 ? goes : share),
            float.Lerp(from.Z, to.Z, share) + high * MathF.Sqrt(MathF.Max(MathF.Sin(share * MathF.PI), 0)));
    }

    static float Ease(float share) => share * share * (3 - 2 * share);

    static Vector3 Slope((float At, Vector3[] Pose) before, (float At, Vector3[] Pose) at, (float At, Vector3[] Pose) after, int joint) =>
        (after.Pose[joint] - before.Pose[joint]) / (after.At - before.At);

    /// <summary>A key by its index; in a loop any index is valid.</summary>
    (float At, Vector3[] Pose) Key(int index)
    {
        int loop = (int)MathF.Floor((float)index / keys.Count);
        var (at, pose) = keys[index - loop * keys.Count];
        return (at + loop, pose);
    }
}
