/*
 * Moves bodies in the fixed step, then questions the colliders in the late update and draws the
 * answers with Sketch. OnFixedStep sends the orbiters around the middle of the view and the walker
 * where keys or mouse lead it. OnLateUpdate outlines the colliders below this object, sends a ray
 * and a circle from the walker's shape to the pointer, and lays a box at the pointer. These
 * queries share one array of hits, so each result must be drawn and named before the next query
 * runs.
 */
using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Physics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Staff;

/// <summary>Walks a capsule among walls and triggers, and shows what rays, circles and boxes meet.</summary>
public sealed class PhysicsPage : Component
{
    const float Pace = 4, ProbeRadius = 0.35f, OrbitSpeed = 0.9f;

    static readonly Color Wall = Color.Parse("#FFDC86"), Trigger = Color.Parse("#7FE3D2"), Body = Color.Parse("#FFF6E2"),
        Ray = Color.Parse("#FF9C5A"), Idle = Color.Parse("#B9D0CF"), Met = Color.Parse("#FF6B5A");

    [Required] public UiRect? View;
    [Required] public RigidBody? Walker;
    [Required] public Collider? Shape;
    [Required] public TextLabel? RayText;
    [Required] public TextLabel? CircleText;
    [Required] public TextLabel? BoxText;
    /// <summary>Bodies that circle around the middle of the view.</summary>
    public List<RigidBody> Orbiters = [];

    readonly List<Collider> all = [];
    readonly Hit[] hits = new Hit[16];
    float turn;

    protected override void OnFixedStep()
    {
        turn += Clock.FixedDelta * OrbitSpeed;
        var middle = View!.ToWorld(View.Area.Center);
        for (int i = 0; i < Orbiters.Count; i++)
        {
            // Spreads the orbiters evenly: with four of them, each is a quarter turn ahead of the
            // one before. The factors below stretch the circle to an ellipse, wider than high.
            var (sin, cos) = MathF.SinCos(turn + i * MathF.Tau / Orbiters.Count);
            Orbiters[i].MoveTo(middle + new Vector2(cos * 4.6f, sin * 3.2f));
        }
        var place = Walker!.Transform.WorldPosition;
        var at = new Vector2(place.X, place.Y);
        var way = Way(at);
        if (way != Vector2.Zero) Walker.MoveTo(at + way * Pace * Clock.FixedDelta);
    }

    /// <summary>
    /// Keys come first, and opposite ones cancel out. The mouse leads only if the keys give no
    /// direction and the pressed pointer is within the view. The result has length one or is zero.
    /// </summary>
    Vector2 Way(Vector2 from)
    {
        var keys = Devices.Keyboard;
        static int Pull(ButtonControl a, ButtonControl b) => a.IsDown || b.IsDown ? 1 : 0;
        var way = new Vector2(
            Pull(keys[Key.D], keys[Key.RightArrow]) - Pull(keys[Key.A], keys[Key.LeftArrow]),
            Pull(keys[Key.W], keys[Key.UpArrow]) - Pull(keys[Key.S], keys[Key.DownArrow]));
        if (way == Vector2.Zero && Devices.Mouse.Left.IsDown && View!.Contains(Devices.Mouse.Position)) way = Pointer() - from;
        // Gives diagonal steps the speed of straight ones: (1, 1) becomes about (0.71, 0.71).
        // Short ways count as none, which lets the walker rest near the pointer and keeps a zero
        // vector, which has no direction, out of Normalize.
        return way.Length() < 0.1f ? Vector2.Zero : Vector2.Normalize(way);
    }

    /// <summary>The mouse in the world, kept within the view.</summary>
    Vector2 Pointer()
    {
        var at = Camera.Main!.ScreenToWorld(new(Devices.Mouse.Position, 0));
        var (low, high) = (View!.ToWorld(new(View.Area.X, View.Area.Y)),
            View.ToWorld(new(View.Area.X + View.Area.Width, View.Area.Y + View.Area.Height)));
        return Vector2.Clamp(new(at.X, at.Y), low, high);
    }

    protected override void OnLateUpdate()
    {
        all.Clear();
        Object.GetAllBelow(all);
        foreach (var it in all) Sketch.Collider(it, it.IsTrigger ? Trigger : it.Body != null ? Body : Wall);
        // Sets the bit of every layer except the walker's own; layer 3, for example, clears the
        // bit of value 8. The queries start at the middle of its shape and would otherwise meet
        // it.
        var filter = new QueryFilter(~(1u << Shape!.Object.Layer));
        Vector2 from = Shape.Bounds.Center, to = Pointer();
        ShowRay(from, to, filter);
        ShowCircle(from, to, filter);
        ShowBox(to, filter);
    }

    void ShowRay(Vector2 from, Vector2 to, QueryFilter filter)
    {
        int count = Colliders.Ray(from, to, hits, filter);
        Sketch.Line(from, to, Ray);
        for (int i = 0; i < count; i++)
        {
            Sketch.Circle(hits[i].Point, 0.06f, Met);
            Sketch.Line(hits[i].Point, hits[i].Point + hits[i].Normal * 0.4f, Met);
        }
        RayText!.Text = Names(count);
    }

    void ShowCircle(Vector2 from, Vector2 to, QueryFilter filter)
    {
        int count = Colliders.Circle(from, ProbeRadius, to, hits, new(filter.Mask, false));
        // Share is used as the part of the way covered before the hit: 0.25 draws the circle a
        // quarter of the way along. Without a hit it is drawn at the pointer.
        Sketch.Circle(Vector2.Lerp(from, to, count > 0 ? hits[0].Share : 1), ProbeRadius, count > 0 ? Met : Idle);
        CircleText!.Text = count > 0 ? $"stops at {hits[0].Collider.Object.Name}" : "goes all the way";
    }

    void ShowBox(Vector2 at, QueryFilter filter)
    {
        var size = new Vector2(1.6f, 0.8f);
        float slant = Clock.Now * 30;
        int count = Colliders.Box(at, size, slant, hits, filter);
        Sketch.Box(at, size, slant, count > 0 ? Met : Idle);
        BoxText!.Text = Names(count);
    }

    /// <summary>
    /// Reads only the first entries, as those after count may be left from an earlier query.
    /// </summary>
    string Names(int count) => count == 0 ? "nothing" : string.Join(", ", hits.Take(count).Select(hit => hit.Collider.Object.Name));

    /// <summary>
    /// Switches only the collider; OnFixedStep goes on moving the body.
    /// </summary>
    [Bindable] public void SetAsleep(bool isAsleep) => Shape!.Enabled = !isAsleep;
}
