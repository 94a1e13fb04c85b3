/*
 * Moves a circle through the colliders that count as walls. TryMove first lets Depenetrate free
 * the piece, then casts along the way, and if something is hit, goes up to it and spends the rest
 * of the step in Slide. All queries go through TryCast and Overlaps, which share one static
 * buffer, so a result has to be read before the next query. The caller keeps slideSideHint between
 * frames.
 */
using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Engine.Physics;

namespace Everglow.Scripts;

/// <summary>Moves pieces of the map along walls instead of through them. Nothing here allocates.</summary>
public static class MoveBrainUtil
{
    const float MaxDepenetration = 2, CardinalSnapTolerance = 0.02f, DepenetrateStep = 0.02f, LoggedDepenetrationThreshold = 0.03f;
    const float Nothing = 1e-4f, Diagonal = 0.7071068f;

    /// <summary>
    /// The mask is inverted: every layer blocks except these, so a new layer is a wall until it is
    /// added here.
    /// </summary>
    static readonly QueryFilter BlockerFilter = new(~Layers.Mask("TransparentFX", "Ignore Raycast", "Water", "UI", "FakeUI", "Player",
        "Entities", "Walkable",
        "Cutscene", "Hidden", "RenderTextures", "Prop"), false);
    static readonly Hit[] HitBuffer = new Hit[4];
    /// <summary>What walls have pushed. One that moves pushes in every frame, and is logged once.</summary>
    [PerVisit] static HashSet<Transform>? pushed;
    /// <summary>
    /// All of length 1. At equal distance the first free one wins, so the order is a preference,
    /// beginning with the right.
    /// </summary>
    static readonly Vector2[] DepenetrateDirections =
    [
        new(1, 0), new(Diagonal, Diagonal), new(0, 1), new(-Diagonal, Diagonal), new(-1, 0), new(-Diagonal, -Diagonal), new(0, -1),
        new(Diagonal, -Diagonal),
    ];

    static Vector2 Flat(Vector3 it) => new(it.X, it.Y);

    /// <summary>Moves a piece towards a point, and along what is in the way.</summary>
    /// <param name="slideSideHint">The side of the last slide, 1 or -1, so that it does not turn back at each step; 0 without one.</param>
    /// <param name="skin">The distance that it keeps from walls.</param>
    /// <returns>Whether nothing was in the way.</returns>
    public static bool TryMove(Transform self, Vector3 nextPos, ref float slideSideHint, float castRadius, float skin)
    {
        // This has to come before the start is read, as it may move the piece, and before
        // HitFromInside is switched off, as it asks about a circle that may already stand in a
        // wall.
        Depenetrate(self, castRadius);
        var from = Flat(self.WorldPosition);
        var way = Flat(nextPos) - from;
        float distance = way.Length();
        if (distance <= Nothing) return true;
        bool usual = Colliders.HitFromInside;
        // The setting is shared with all other queries, so the finally block puts it back even
        // after an exception.
        Colliders.HitFromInside = false;
        try
        {
            var direction = way / distance;
            if (!TryCast(from, direction, distance + skin, castRadius, out var hit))
            {
                self.WorldPosition = nextPos;
                slideSideHint = 0;
                return true;
            }
            // The cast was longer by the skin, which is taken off again. With distance 0.1, skin
            // 0.12 and a hit at share 0.75: 0.165 - 0.12 leaves 0.045 to go and 0.055 to slide.
            // Closer than the skin, it stays and does not back off.
            float allowed = MathF.Max(hit.Share * (distance + skin) - skin, 0), rest = MathF.Max(distance - allowed, 0);
            var contact = from + direction * allowed;
            Put(self, rest <= Nothing ? contact : Slide(contact, direction, rest, hit.Normal, ref slideSideHint, castRadius, skin));
            return false;
        }
        finally
        {
            Colliders.HitFromInside = usual;
        }
    }

    static void Put(Transform self, Vector2 at) => self.WorldPosition = new(at, self.WorldPosition.Z);

    static Vector2 Slide(Vector2 contact, Vector2 direction, float rest, Vector2 normal, ref float slideSideHint,
        float castRadius, float skin)
    {
        // The wall's direction is its normal turned by a quarter: (0, 1) gives (-1, 0).
        var along = SnapNearCardinal(new(-normal.Y, normal.X));
        float side = slideSideHint;
        if (MathF.Abs(side) <= Nothing)
        {
            side = Vector2.Dot(direction, along);
            // Head-on, neither side is nearer, so it takes the one that leads to positive X.
            if (MathF.Abs(side) < 0.05f) side = along.X;
        }
        side = side < 0 ? -1 : 1;
        // Tries the preferred side, then the other. If both are blocked, it stays at the contact
        // and the hint keeps its value.
        for (int attempt = 0; attempt < 2; attempt++, side = -side)
        {
            if (TryCast(contact, along * side, rest + skin, castRadius, out _)) continue;
            slideSideHint = side;
            // It slides the whole rest, not just the part that points along the wall, so it is not
            // slowed down there.
            return contact + along * (side * rest);
        }
        return contact;
    }

    /// <summary>What a circle hits first on its way.</summary>
    public static bool TryCast(Vector2 from, Vector2 dir, float dist, float castRadius, out Hit hit)
    {
        int count = Colliders.Circle(from, castRadius, from + dir * dist, HitBuffer, BlockerFilter);
        hit = count > 0 ? HitBuffer[0] : default;
        return count > 0;
    }

    /// <summary>
    /// A cast without length, which finds what the circle touches where it stands.
    /// </summary>
    static int Overlaps(Vector2 at, float radius) => Colliders.Circle(at, radius, at, HitBuffer, BlockerFilter);

    /// <summary>Pushes a piece out of walls, to the nearest free place.</summary>
    public static void Depenetrate(Transform self, float castRadius)
    {
        var from = Flat(self.WorldPosition);
        if (Overlaps(from, castRadius) == 0) return;
        // Searches rings 0.02 apart, up to 2 units away, in eight directions. If nothing is free
        // the piece stays, after up to 800 queries.
        for (int step = 1; step * DepenetrateStep <= MaxDepenetration + Nothing; step++)
            foreach (var direction in DepenetrateDirections)
            {
                float far = step * DepenetrateStep;
                var place = from + direction * far;
                if (Overlaps(place, castRadius) > 0) continue;
                Put(self, place);
                // Add returns false for a piece that is already in the set, which keeps the
                // warning to one.
                if (far > LoggedDepenetrationThreshold && (pushed ??= []).Add(self))
                    Log.Warning($"[MoveBrainUtil] Depenetrated {self.Object.Name} by {far:F2} units from {from} to {place}. "
                        + $"Overlapping: {Describe(from, castRadius)}");
                return;
            }
    }

    static string Describe(Vector2 at, float radius) =>
        string.Join(", ", HitBuffer.Take(Overlaps(at, radius)).Select(static hit =>
            $"{hit.Collider.Object.Name} (layer {Layers.Names.FirstOrDefault(name => Layers.Find(name) == hit.Collider.Object.Layer)}, "
                + $"trigger={hit.Collider.IsTrigger}, type={hit.Collider.GetType().Name})"));

    /// <summary>A direction that is nearly straight, made straight.</summary>
    public static Vector2 SnapNearCardinal(Vector2 dir)
    {
        // (0.01, 0.99995) becomes (0, 1), so a slightly tilted normal does not lead a slide off a
        // straight wall.
        var straight = new Vector2(MathF.Abs(dir.X) < CardinalSnapTolerance ? 0 : dir.X,
            MathF.Abs(dir.Y) < CardinalSnapTolerance ? 0 : dir.Y);
        return straight != dir && straight.LengthSquared() > Nothing ? Vector2.Normalize(straight) : dir;
    }

    public static void PlayIfExists(Animator? animator, string? stateName)
    {
        // A missing animator, name or state is passed over, so a piece without animations can
        // still walk.
        if (animator.IsAlive() && !string.IsNullOrEmpty(stateName) && animator.Has(stateName)) animator.Play(stateName);
    }
}
