using System.Numerics;

namespace Everglow.ContentBuilder;

/// <summary>A bone of a figure: the position of its joint in the drawing, and whether its object is a child of its parent's.</summary>
/// <param name="Hangs">For hair and capes: its length below the place where it is tied.</param>
/// <param name="Wide">How far it extends backwards from there.</param>
public sealed record Bone(string Name, int Parent, Vector2 At, bool IsInside, Vector2 Tied, float Hangs, float Wide);

/// <summary>The position of a bone, its rotation in degrees, and the visible share of its length.</summary>
public record struct Placed(Vector2 At, float Turn, float Length = 1);

/// <summary>
/// The bones of a figure, parents before children. A pose sets the rotation of each in degrees and its offset to the right and up;
/// for a foot, its position and rotation on the ground. The legs are computed from that.
/// </summary>
public sealed class Skeleton
{
    const float Full = 0.998f;      // a leg is never completely straight

    readonly IReadOnlyList<Bone> bones;
    readonly (int Thigh, int Shin, int Foot, Vector2 Heel, Vector2 Toe)[] legs;

    public Skeleton(IReadOnlyList<Bone> bones)
    {
        this.bones = bones;
        legs = [Leg("Front", -46), Leg("Back", -56)];
        (int, int, int, Vector2, Vector2) Leg(string side, float sole) =>
            (IndexOf(side + "ThighBone"), IndexOf(side + "ShinBone"), IndexOf(side + "FootBone"), new(-22, sole), new(42, sole));
    }

    public IReadOnlyList<Bone> Bones => bones;

    public int IndexOf(string name) => bones.TakeWhile(bone => bone.Name != name).Count();
    public bool IsFoot(int bone) => legs.Any(leg => leg.Foot == bone);
    public bool Follows(int bone) => legs.Any(leg => leg.Thigh == bone || leg.Shin == bone);

    /// <summary>Computes the position of each joint in a pose. The hip is lowered until both feet reach the ground.</summary>
    public Placed[] Place(Vector3[] pose)
    {
        float sinks = 0;
        var hip = Local(pose[0], bones[0].At);
        foreach (var leg in legs)
        {
            var joint = Vector2.Transform(bones[leg.Thigh].At - bones[0].At, hip);
            var (ankle, length) = (Ankle(leg, pose[leg.Foot]), (Length(leg.Thigh, leg.Shin) + Length(leg.Shin, leg.Foot)) * Full);
            float away = MathF.Min(MathF.Abs(ankle.X - joint.X), length * 0.95f);
            sinks = MathF.Max(sinks, joint.Y - ankle.Y - MathF.Sqrt(length * length - away * away));
        }
        var placed = new (Matrix3x2 Matrix, float Turn)[bones.Count];
        for (int i = 0; i < placed.Length; i++)
            if (bones[i].Parent < 0) placed[i] = (hip * Matrix3x2.CreateTranslation(0, -sinks), pose[i].X);
            else
            {
                var (parent, from) = (placed[bones[i].Parent], bones[bones[i].Parent].At);
                placed[i] = (Local(pose[i], bones[i].At - from) * parent.Matrix, parent.Turn + pose[i].X);
            }
        foreach (var leg in legs) Reach(placed, leg, pose[leg.Foot]);
        return [.. placed.Select(bone => new Placed(bone.Matrix.Translation, bone.Turn))];
    }

    /// <summary>Bends a leg so that its foot reaches its position. Knees bend forwards.</summary>
    void Reach((Matrix3x2 Matrix, float Turn)[] placed, (int Thigh, int Shin, int Foot, Vector2 Heel, Vector2 Toe) leg, Vector3 foot)
    {
        var from = placed[leg.Thigh].Matrix.Translation;
        var way = Ankle(leg, foot) - from;
        float thigh = Length(leg.Thigh, leg.Shin), shin = Length(leg.Shin, leg.Foot);
        float length = Math.Clamp(way.Length(), MathF.Abs(thigh - shin) + 30, (thigh + shin) * Full);
        float bend = MathF.Acos((thigh * thigh + length * length - shin * shin) / (2 * thigh * length));
        var ankle = from + Vector2.Normalize(way) * length;
        // Measured from straight down, so that no leg ever rotates the long way round.
        float turn = MathF.Atan2(way.X, -way.Y) + bend;
        var knee = from + thigh * new Vector2(MathF.Sin(turn), -MathF.Cos(turn));
        float below = MathF.Atan2(ankle.X - knee.X, knee.Y - ankle.Y);
        if (below > turn + 0.1f) below -= MathF.Tau;
        Put(leg.Thigh, from, turn - Drawn(leg.Thigh, leg.Shin));
        Put(leg.Shin, knee, below - Drawn(leg.Shin, leg.Foot));
        Put(leg.Foot, ankle, foot.X * MathF.PI / 180);

        void Put(int bone, Vector2 at, float angle) =>
            placed[bone] = (Matrix3x2.CreateRotation(angle) * Matrix3x2.CreateTranslation(at), angle * 180 / MathF.PI);
    }

    /// <summary>The position of the ankle. A foot rolls over its heel and its toe, which do not slide.</summary>
    Vector2 Ankle((int Thigh, int Shin, int Foot, Vector2 Heel, Vector2 Toe) leg, Vector3 foot)
    {
        var edge = foot.X > 0 ? leg.Heel : leg.Toe;
        return new Vector2(foot.Y, foot.Z + bones[leg.Foot].At.Y) + edge
            - Vector2.Transform(edge, Matrix3x2.CreateRotation(foot.X * MathF.PI / 180));
    }

    float Length(int from, int to) => Vector2.Distance(bones[from].At, bones[to].At);
    float Drawn(int from, int to) => MathF.Atan2(bones[to].At.X - bones[from].At.X, bones[from].At.Y - bones[to].At.Y);

    static Matrix3x2 Local(Vector3 joint, Vector2 at) =>
        Matrix3x2.CreateRotation(joint.X * MathF.PI / 180) * Matrix3x2.CreateTranslation(at + new Vector2(joint.Y, joint.Z));
}
