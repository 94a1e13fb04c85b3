using System.Numerics;

namespace Everglow.ContentBuilder;

/// <summary>A bone of a figure: where its joint lies in the drawing, and whether its object lies inside its parent's.</summary>
public sealed record Bone(string Name, int Parent, Vector2 At, bool IsInside);

/// <summary>For the whole figure and then for each bone: its turn in degrees, and how far it is moved right and up.</summary>
public sealed record Pose(Vector3[] Joints, bool Lies);

/// <summary>The bones of a figure, parents before children.</summary>
public sealed class Skeleton(IReadOnlyList<Bone> bones)
{
    // Heel and toe of each foot, seen from its joint.
    static readonly (string Bone, Vector2[] Points)[] Soles = [("FrontFootBone", [new(-22, -46), new(52, -44)]), ("BackFootBone", [new(-22, -56), new(52, -54)])];

    public IReadOnlyList<Bone> Bones => bones;

    public int IndexOf(string name) => bones.TakeWhile(bone => bone.Name != name).Count();

    /// <summary>Where a pose puts each joint, and its turn in degrees. The lower foot stands as high as the pose says.</summary>
    public (Vector2 At, float Turn)[] Place(Vector3[] pose, float lies)
    {
        var standing = Solve([pose[0] with { Z = 0 }, .. pose[1..]]);
        float lowest = Soles.Min(sole => sole.Points.Min(point => Vector2.Transform(point, standing[IndexOf(sole.Bone)].Matrix).Y));
        return [.. standing.Select(bone => (bone.Matrix.Translation + new Vector2(0, pose[0].Z - lowest * (1 - lies)), bone.Turn))];
    }

    (Matrix3x2 Matrix, float Turn)[] Solve(Vector3[] pose)
    {
        var placed = new (Matrix3x2 Matrix, float Turn)[bones.Count];
        for (int i = 0; i < placed.Length; i++)
        {
            var (parent, from) = bones[i].Parent < 0 ? ((Local(pose[0], default), pose[0].X), Vector2.Zero) : (placed[bones[i].Parent], bones[bones[i].Parent].At);
            placed[i] = (Local(pose[i + 1], bones[i].At - from) * parent.Item1, parent.Item2 + pose[i + 1].X);
        }
        return placed;
    }

    static Matrix3x2 Local(Vector3 joint, Vector2 at) =>
        Matrix3x2.CreateRotation(joint.X * MathF.PI / 180) * Matrix3x2.CreateTranslation(at + new Vector2(joint.Y, joint.Z));
}
