/*
 * Keeps the fixtures of one collider in the physics library in line with its shape. Follow
 * compares versions, moves a wall's body, and calls Build only if the outline has changed as seen
 * from the body, so plain movement costs no new fixtures. Colliders with an owner add fixtures to
 * the owner's body; others get a static body of their own. Leave takes back whatever Follow has
 * added.
 */
using System.Numerics;
using Everglow.Engine.Core;
using nkast.Aether.Physics2D.Collision.Shapes;
using nkast.Aether.Physics2D.Common;
using nkast.Aether.Physics2D.Dynamics;
using Vector2 = System.Numerics.Vector2;
using Point = nkast.Aether.Physics2D.Common.Vector2;

namespace Everglow.Engine.Physics;

/// <summary>Represents one collider in the physics library: part of a moving body, or a wall.</summary>
sealed class Solid(Collider collider, RigidBody? owner)
{
    /// <summary>
    /// 1200 points of a moving outline are thinned to every third, which leaves 400.
    /// </summary>
    const int MostMoving = 500;
    const Category Moving = Category.Cat1, Walls = Category.Cat2;

    /// <summary>
    /// Chosen once, so a collider that changes its owner needs a new Solid.
    /// </summary>
    readonly Body body = owner?.Body ?? new Body { BodyType = BodyType.Static };
    readonly List<Fixture> fixtures = [];
    Vector2[] form = [];
    /// <summary>
    /// Below 0 until the first Follow, which is how the collider gets into Forms only once.
    /// </summary>
    int version = -1;
    float radius;

    public RigidBody? Owner => owner;

    /// <summary>Copies the collider's position and shape; returns whether a wall has changed.</summary>
    public bool Follow(World world)
    {
        var shape = collider.Shape;
        if (version == collider.ShapeVersion) return false;
        if (version < 0) owner?.Forms.Add(collider);
        version = collider.ShapeVersion;
        var origin = owner?.Exact ?? new Vector2(collider.Transform.World.M31, collider.Transform.World.M32);
        // Undoes the body's position, then its rotation. A wall's body stays at angle 0, so its
        // turn is part of the form and turning a wall rebuilds it.
        var back = Matrix3x2.CreateTranslation(-origin) * Matrix3x2.CreateRotation(owner == null ? 0 : -owner.Body.Rotation);
        if (owner == null)
        {
            if (body.World == null) world.Add(body);
            body.SetTransform(new Point(origin.X, origin.Y), 0);
        }
        if (!IsSame(shape, back)) Build(shape, back);
        // A wall that has only moved counts as changed too.
        return owner == null;
    }

    bool IsSame(Shape shape, in Matrix3x2 back)
    {
        if (shape.Points.Length != form.Length || Math.Abs(shape.Radius - radius) > 1e-3f) return false;
        // Allows for a rounding error of 0.001 units. It compares with the form last built, so
        // slow drift adds up until it is noticed.
        for (int i = 0; i < form.Length; i++)
            if (Vector2.DistanceSquared(form[i], Vector2.Transform(shape.Points[i], back)) > 1e-6f) return false;
        return true;
    }

    void Build(Shape shape, Matrix3x2 back)
    {
        foreach (var fixture in fixtures) body.Remove(fixture);
        fixtures.Clear();
        // Stored before the attempt, so a form that fails is not tried again until it changes.
        form = [.. shape.Points.Select(point => Vector2.Transform(point, back))];
        radius = shape.Radius;
        try
        {
            if (radius > 0) AddCapsule(form[0], form[1]);
            else
                for (int line = 0, first = 0; line < shape.Ends.Length; first = shape.Ends[line++])
                    AddArea(form.AsSpan(first, shape.Ends[line] - first), shape.Ends.Length == 1);
        }
        catch (Exception error) { Log.Warning($"{collider.Object.Path}: its form cannot be solid: {error.Message}"); }
        // After the catch, so that parts added before an error get their settings too. Moving
        // parts and walls collide only with each other.
        foreach (var fixture in fixtures)
        {
            (fixture.Friction, fixture.Restitution) = (0, 0);
            (fixture.CollisionCategories, fixture.CollidesWith) = owner == null ? (Walls, Moving) : (Moving, Walls);
        }
        owner?.Weigh();
    }

    void AddCapsule(Vector2 a, Vector2 b)
    {
        Add(new CircleShape(radius, 1) { Position = new(a.X, a.Y) });
        // Ends this close make a single circle, and there would be no reliable direction for the
        // sides.
        if (Vector2.Distance(a, b) < 0.01f) return;
        Add(new CircleShape(radius, 1) { Position = new(b.X, b.Y) });
        var side = Vector2.Normalize(new(a.Y - b.Y, b.X - a.X)) * radius;
        AddArea([a - side, b - side, b + side, a + side], true);
    }

    void AddArea(ReadOnlySpan<Vector2> points, bool isWhole)
    {
        var corners = new Vertices(points.Length);
        // What moves is divided into parts, which takes ever longer with more corners.
        for (int i = 0, every = owner == null ? 1 : 1 + points.Length / MostMoving; i < points.Length; i += every)
            corners.Add(new(points[i].X, points[i].Y));
        corners.ForceCounterClockWise();
        if (corners.GetArea() < 1e-4f) return;
        // A chain is only an edge without mass, which is enough for a wall and keeps its holes
        // open; a moving body needs filled convex parts.
        if (isWhole && corners.Count <= 8 && corners.IsConvex()) Add(new PolygonShape(corners, 1));
        else if (owner == null) Add(new ChainShape(corners, true));
        else
            foreach (var part in nkast.Aether.Physics2D.Common.Decomposition.Triangulate.ConvexPartition(corners,
                nkast.Aether.Physics2D.Common.Decomposition.TriangulationAlgorithm.Bayazit, true, 0.001f, false))
                Add(new PolygonShape(part, 1));
    }

    void Add(nkast.Aether.Physics2D.Collision.Shapes.Shape shape) => fixtures.Add(body.CreateFixture(shape));

    public void Leave()
    {
        // Removing a wall's body takes its fixtures along. An owner's body stays, so its fixtures
        // go one by one and the mass is distributed again.
        if (owner == null) body.World?.Remove(body);
        else
        {
            foreach (var fixture in fixtures) body.Remove(fixture);
            owner.Forms.Remove(collider);
            owner.Weigh();
        }
    }
}
