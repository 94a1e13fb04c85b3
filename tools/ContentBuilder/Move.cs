using System.Numerics;

namespace Everglow.ContentBuilder;

/// <summary>A row of poses with their moments, from 0 to 1.</summary>
public sealed class Move(IReadOnlyList<(float At, Pose Pose)> keys, bool loops, IReadOnlyList<float> blows)
{
    /// <summary>The pose at a moment, and how much of it lies rather than stands.</summary>
    public (Vector3[] Joints, float Lies) At(float time)
    {
        int next = 0;
        while (next < keys.Count && keys[next].At <= time) next++;
        if (!loops && next == keys.Count) return (keys[^1].Pose.Joints, keys[^1].Pose.Lies ? 1 : 0);
        var (from, to) = (Key(next - 1), Key(next));
        float end = next == keys.Count ? 1 : to.At, share = (time - from.At) / (end - from.At);
        // A row of many poses runs through them without a stop; else each is a place to rest.
        if (loops && keys.Count > 2) return (Through(Key(next - 2).Pose, from.Pose, to.Pose, Key(next + 1).Pose, share), Lies(share));
        // A blow gathers speed until it lands.
        share = blows.Any(blow => MathF.Abs(blow - to.At) < 0.03f) ? MathF.Pow(share, 1.7f) : share * share * (3 - 2 * share);
        return ([.. from.Pose.Joints.Zip(to.Pose.Joints, (a, b) => Vector3.Lerp(a, b, share))], Lies(share));

        float Lies(float at) => (from.Pose.Lies ? 1 - at : 0) + (to.Pose.Lies ? at : 0);
    }

    (float At, Pose Pose) Key(int index) => keys[(index + keys.Count) % keys.Count];

    static Vector3[] Through(Pose before, Pose from, Pose to, Pose after, float t)
    {
        var joints = new Vector3[from.Joints.Length];
        for (int i = 0; i < joints.Length; i++)
        {
            var (a, b, c, d) = (before.Joints[i], from.Joints[i], to.Joints[i], after.Joints[i]);
            joints[i] = 0.5f * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t + (3 * b - a - 3 * c + d) * t * t * t);
        }
        return joints;
    }
}
