using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;
using nkast.Aether.Physics2D.Dynamics;
using Point = nkast.Aether.Physics2D.Common.Vector2;

namespace Everglow.Engine.Physics;

/// <summary>Moves all bodies, and interpolates their positions between the fixed steps.</summary>
static class Bodies
{
    const int Blocker = 6, BookEnds = 20;
    const int MostWithArchives = 500;  // each looks for all walls in each step
    const float FarthestStep = 1.9f;   // the library cuts longer moves short
    const float Skin = 0.025f;         // and it pushes bodies apart that are nearer than this
    const float Stillness = 1e-30f;    // square of a way so short that calculating with it gives no numbers

    static readonly List<RigidBody> Running = [];
    static readonly List<Collider> Walls = [];
    static World world = MakeWorld();

    static World MakeWorld()
    {
        var search = new WallSearch();
        return search.World = new(search) { Gravity = Point.Zero };
    }

    public static void Reset()
    {
        Running.Clear();
        world = MakeWorld();
        nkast.Aether.Physics2D.Settings.ContinuousPhysics = false;   // it allocates in every step; see Slide
    }

    /// <returns>Whether it can move: a map may not have bodies without end.</returns>
    public static bool TryAdd(RigidBody it)
    {
        if (it.Object.IsOfArchive && Running.Count >= MostWithArchives)
        {
            if (Host.Current.Stopped.Add(nameof(RigidBody))) Log.Error($"{Host.PlaceOf(it)} does not move: there are too many bodies");
            return false;
        }
        Running.Add(it);
        world.Add(it.Body);
        Colliders.ForgetOwners();
        return true;
    }

    public static void Remove(RigidBody it)
    {
        if (!Running.Remove(it)) return;
        Colliders.LeaveBody(it);
        world.Remove(it.Body);
        Colliders.ForgetOwners();
    }

    /// <summary>Before a frame's fixed steps: writes exact positions if there will be any step, else interpolated ones.</summary>
    public static void BeginFrame(float share)
    {
        for (int i = 0; i < Running.Count; i++)
        {
            Running[i].TakeWritten();
            if (share >= 1) Running[i].ShowExact();
            else Running[i].ShowBetween(share);
        }
    }

    /// <summary>After a frame's last fixed step.</summary>
    public static void EndSteps(float share)
    {
        for (int i = 0; i < Running.Count; i++)
        {
            Running[i].TakeWritten();
            Running[i].ShowBetween(share);
        }
    }

    public static void Step(List<Collider> colliders, float seconds)
    {
        if (Running.Count == 0) return;
        for (int i = 0; i < Running.Count; i++) Running[i].TakeWritten();
        bool wallsMoved = false;
        Walls.Clear();
        for (int i = 0; i < colliders.Count; i++)
            wallsMoved |= Follow(colliders[i]);
        float farthest = 0;
        for (int i = 0; i < Running.Count; i++)
        {
            if (wallsMoved) Running[i].Body.Awake = true;
            farthest = Math.Max(farthest, Prepare(Running[i], seconds));
        }
        int parts = Math.Clamp((int)MathF.Ceiling(farthest / FarthestStep), 1, 50);
        for (int i = 0; i < parts; i++) world.Step(seconds / parts);
        for (int i = 0; i < Running.Count; i++) Running[i].EndStep();
    }

    static bool Follow(Collider it)
    {
        var owner = it.Body is { Kind: BodyKind.Dynamic } body ? body : null;
        bool isSolid = !it.IsTrigger && (owner != null || it.Object.Layer is Blocker or BookEnds);
        bool changes = false;
        if (it.Solid != null && (!isSolid || it.Solid.Owner != owner))
        {
            it.Solid.Leave();
            it.Solid = null;
            changes = true;
        }
        if (!isSolid) return changes;
        if (owner == null) Walls.Add(it);
        if (!FrameShare.HasTime(it)) return changes;
        it.Solid ??= new(it, owner);
        return it.Solid.Follow(world) | changes;
    }

    /// <summary>Sets a body's speed for its next step, and returns the distance that it will move.</summary>
    static float Prepare(RigidBody it, float seconds)
    {
        it.BeginStep(seconds);
        var way = it.Velocity * seconds;
        if (way == Vector2.Zero) return 0;
        way = PastWalls(it, way);
        it.Velocity = way / seconds;
        return way.Length();
    }

    /// <summary>How far a body can move, sliding along the walls of the last step.</summary>
    public static Vector2 PastWalls(RigidBody it, Vector2 way)
    {
        if (it.Kind == BodyKind.Dynamic)
            for (int i = 0; i < it.Forms.Count; i++) way = Slide(it.Forms[i].Shape, way);
        return way;
    }

    /// <summary>How far a shape can move, sliding along the walls that it hits.</summary>
    static Vector2 Slide(Shape form, Vector2 way)
    {
        Vector2 gone = Vector2.Zero, left = way;
        for (int turn = 0; turn < 4 && left.LengthSquared() > Stillness; turn++)
        {
            float share = 1;
            var normal = Vector2.Zero;
            var room = form.Bounds.Including(new(form.Bounds.X + gone.X + left.X, form.Bounds.Y + gone.Y + left.Y, form.Bounds.Width,
                form.Bounds.Height));
            room = new(room.X - Skin, room.Y - Skin, room.Width + 2 * Skin, room.Height + 2 * Skin);
            for (int i = 0; i < Walls.Count; i++)
            {
                var wall = Walls[i].Shape;
                if (!wall.Bounds.Overlaps(room) || wall.Contains(form.Bounds.Center)) continue;
                var side = Vector2.Zero;
                float until = wall.Stop(form, gone, left, Skin, ref side);
                if (until < share) (share, normal) = (until, side);
            }
            gone += left * share;
            if (share >= 1) break;
            left *= 1 - share;
            left -= normal * Vector2.Dot(left, normal);
            if (Vector2.Dot(left, way) <= 0) break;
        }
        return gone;
    }
}
