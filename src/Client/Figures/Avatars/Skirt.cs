using System.Numerics;
using Everglow.Engine.Graphics;

namespace Everglow.Figures;

/// <summary>Lets a long skirt hang over the legs in any pose. Its sprite is drawn for a standing figure.</summary>
[ForArchives]
public sealed class Skirt : Component
{
    const int Rows = 7;
    const float Narrowest = 0.8f;   // of its width at rest
    const float Room = 1.25f;       // a bent leg is thicker than a straight one
    const float Weight = 0.7f;      // how much of it a lifted leg does not lift
    const float Cap = 0.4f, Round = 1.2f;   // how far a bent knee pushes it out, and how far around
    const float Thick = 0.5f;       // half of a thigh
    const float Steepest = 0.5f;    // how far it is lifted behind, for each unit backwards

    /// <summary>The joints of both legs, from the hip down.</summary>
    [Required] public Transform? FrontThigh, FrontShin, FrontFoot, BackThigh, BackShin, BackFoot;

    /// <summary>
    /// The positions of these joints on a standing figure, relative to the hip; read from the
    /// template, since a copy may be made of a moving figure.
    /// </summary>
    public List<Vector2> Standing = [];

    readonly Vector2[] edges = new Vector2[(Rows + 1) * 2];
    SpriteRenderer? worn;

    protected override void OnCreated()
    {
        if (Standing.Count > 0) return;
        foreach (var (hip, knee, ankle) in new[] { Leg(FrontThigh!, FrontShin!, FrontFoot!), Leg(BackThigh!, BackShin!, BackFoot!) })
            Standing.AddRange([hip, knee, ankle]);
    }

    protected override void OnLateUpdate()
    {
        var children = Transform.Children;
        if (children.Count == 0) return;
        if (worn == null || worn.Transform != children[0]) worn = children[0].Object.Get<SpriteRenderer>();
        if (worn?.Sprite is not { } sprite) return;
        var (front, back) = (Leg(FrontThigh!, FrontShin!, FrontFoot!), Leg(BackThigh!, BackShin!, BackFoot!));
        var (frontRest, backRest) = ((Standing[0], Standing[1], Standing[2]), (Standing[3], Standing[4], Standing[5]));
        var area = sprite.Local;
        float top = area.Y + area.Height;
        for (int row = 0; row <= Rows; row++)
        {
            float down = area.Height * row / Rows, falls = Weight * MathF.Max(2f * row / Rows - 1, 0);
            var left = Edge(front, back, -1) - Edge(frontRest, backRest, -1);
            var right = Edge(front, back, 1) - Edge(frontRest, backRest, 1);
            (left.X, right.X) = (left.X * (left.X < 0 ? Room : 1), right.X * (right.X > 0 ? Room : 1));
            float lacks = area.Width * (Narrowest - 1) - (right.X - left.X);
            if (lacks > 0) (left.X, right.X) = (left.X - lacks / 2, right.X + lacks / 2);
            edges[row * 2] = new Vector2(area.X, top - down) + left;
            edges[row * 2 + 1] = new Vector2(area.X + area.Width, top - down) + right;

            Vector2 Edge(in (Vector2, Vector2, Vector2) one, in (Vector2, Vector2, Vector2) other, int side)
            {
                var (a, b) = (Along(one, top, down, side), Along(other, top, down, side));
                var (outer, inner) = (a.X - b.X) * side > 0 ? (a, b) : (b, a);
                // Down to the knee it lies on the upper leg, the rest falls towards the lower one.
                return outer with { Y = MathF.Min(outer.Y, float.Lerp(outer.Y, inner.Y, falls)) };
            }
        }
        worn.Edges = edges;
    }

    /// <summary>How cloth of that length lies over one side of a leg.</summary>
    /// <remarks>If the shin turns away from it, it hangs down from the knee.</remarks>
    static Vector2 Along(in (Vector2 Hip, Vector2 Knee, Vector2 Ankle) leg, float top, float length, int side)
    {
        length -= top - leg.Hip.Y;
        if (length <= 0) return new(leg.Hip.X, leg.Hip.Y - length);
        float thigh = Vector2.Distance(leg.Hip, leg.Knee);
        // It also lies over a bent knee.
        var points = leg.Knee - (leg.Hip + leg.Ankle) / 2;
        var cap = points.X * side > 0 ? points * Cap * MathF.Max(1 - MathF.Abs(length - thigh) / Round, 0) : default;
        // What lies beside a hanging thigh lies on top of a lifted one.
        cap.Y += Thick * MathF.Max((leg.Knee.X - leg.Hip.X) * side, 0) / thigh * MathF.Min(2 * length / thigh, 1);
        if (length <= thigh) return Vector2.Lerp(leg.Hip, leg.Knee, length / thigh) + cap;
        var way = leg.Ankle - leg.Knee;
        float away = MathF.Max(way.X * side, 0);
        return leg.Knee + cap + Vector2.Normalize(new(away * side, MathF.Min(way.Y, -away * Steepest) - 0.01f)) * (length - thigh);
    }

    /// <summary>The joints relative to the hip, to which the skirt is attached.</summary>
    (Vector2, Vector2, Vector2) Leg(Transform thigh, Transform shin, Transform foot)
    {
        var hip = Transform.Parent!;
        var (sin, cos) = MathF.SinCos(-hip.Angles.Z * MathF.PI / 180);
        return (Seen(thigh), Seen(shin), Seen(foot));

        Vector2 Seen(Transform joint)
        {
            float x = joint.Position.X - hip.Position.X, y = joint.Position.Y - hip.Position.Y;
            return new(x * cos - y * sin, x * sin + y * cos);
        }
    }
}
