/*
 * Checks movement, collisions, triggers and spatial queries of the physics engine by running whole
 * frames of a headless host. A test builds its scene with Box and Body, advances it with Run, and
 * then compares positions or the trigger messages that Run returns. The messages pass through the
 * static list Said, which the constructor and Run empty. Frames last 0.02 by default, which is
 * also the length of a fixed step, so a frame normally means one step.
 */
using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Physics;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Tests;

public sealed class PhysicsTests
{
    /// <summary>
    /// Bodies made by Body lie on Entities. The tests expect solid colliders on Blocker to stop
    /// them, while layer 0 and other bodies do not.
    /// </summary>
    const int Blocker = 6, Entities = 9;

    /// <summary>
    /// Static, so that the witness components can write to it without knowing the test; the
    /// constructor must therefore clear what an earlier test left.
    /// </summary>
    static readonly List<string> Said = [];
    readonly Host host;
    readonly Hit[] hits = new Hit[8];

    public PhysicsTests()
    {
        host = new Host(HostOptions.Headless);
        Said.Clear();
    }

    /// <summary>
    /// Writes each callback as own name, sign and other name: + for enter, = for stay and - for
    /// exit, as in "pad+p:1".
    /// </summary>
    sealed class TriggerWitness : Component, ITrigger
    {
        public Action<Collider>? OnEnter;
        public void Enter(Collider other)
        {
            Said.Add($"{Object.Name}+{other.Object.Name}");
            // Runs after the message is written, so an entry is on record even if the callback
            // destroys the other object.
            OnEnter?.Invoke(other);
        }
        public void Stay(Collider other) => Said.Add($"{Object.Name}={other.Object.Name}");
        public void Exit(Collider other) => Said.Add($"{Object.Name}-{other.Object.Name}");
    }

    /// <summary>
    /// Notes where the body is at the start of a fixed step and then asks for the next move. The
    /// difference of two neighbouring Places is therefore what the earlier of the two steps really
    /// achieved, including being stopped.
    /// </summary>
    sealed class Walker : Component
    {
        public Vector2 Speed;
        public List<Vector2> Places = [];
        protected override void OnFixedStep()
        {
            Places.Add(new(Transform.WorldPosition.X, Transform.WorldPosition.Y));
            Object.Get<RigidBody>()!.MoveTo(Places[^1] + Speed * Clock.FixedDelta);
        }
    }

    /// <summary>
    /// Size is the full width and height, so a box at x = 10 with width 2 has its left face at 9.
    /// In query results a smaller z comes first.
    /// </summary>
    static BoxCollider Box(string name, float x, float y, float width, float height, int layer = 0, bool trigger = false, float z = 0)
    {
        var it = new SceneObject(name) { Layer = layer };
        it.Transform.Position = new(x, y, z);
        var box = it.Add<BoxCollider>();
        (box.Size, box.IsTrigger) = (new(width, height), trigger);
        return box;
    }

    /// <summary>
    /// A capsule as wide as it is high is a circle, so the default body has a radius of 0.5 and
    /// rests with its centre that far from a wall.
    /// </summary>
    static RigidBody Body(string name, float x, float y, float size = 1)
    {
        var it = new SceneObject(name) { Layer = Entities };
        it.Transform.Position = new(x, y, -1);
        it.Add<CapsuleCollider>().Size = new(size);
        var body = it.Add<RigidBody>();
        (body.FreezeTurn, body.Damping) = (true, 30);
        return body;
    }

    /// <summary>
    /// Returns the trigger messages of just these frames, joined by spaces, because the list is
    /// emptied afterwards. An empty string means that no callback ran.
    /// </summary>
    string Run(int frames = 1, float delta = 0.02f)
    {
        for (int i = 0; i < frames; i++) host.RunFrame(delta);
        string all = string.Join(" ", Said);
        Said.Clear();
        return all;
    }

    static Vector2 Place(Component it) => new(it.Transform.WorldPosition.X, it.Transform.WorldPosition.Y);

    [Fact]
    public void A_body_moves_exactly_slides_along_walls_and_is_stopped_by_nothing_else()
    {
        Box("ground", 0, 0, 50, 50);
        // Neither this trigger on the blocking layer nor the other body at x = 4 may slow the
        // walker, which passes both before it reaches the wall.
        Box("pad", 2, 0, 1, 5, Blocker, trigger: true);
        Box("wall", 10, 0, 2, 40, Blocker);
        Body("other", 4, 0);
        var body = Body("walker", 0, 0);
        var walker = body.Object.Add<Walker>();
        walker.Speed = new(14, 0);
        Run(20);
        // Speed 14 for 0.02 gives 0.28 in each step. Twenty steps cover about 5.6 units and so end
        // before the wall.
        for (int i = 1; i < walker.Places.Count; i++) Assert.Equal(0.28f, walker.Places[i].X - walker.Places[i - 1].X, 3);
        Run(60);
        // The wall's left face is at 10 - 1 = 9, and the radius of 0.5 keeps the centre at about
        // 8.5.
        Assert.InRange(Place(body).X, 8.45f, 8.52f);
        walker.Speed = new(10, 10);
        Run();
        float y = Place(body).Y;
        Run(50);
        Assert.InRange(Place(body).X, 8.45f, 8.52f);
        // Fifty steps of 0.02 at 10 upwards make 10 units: the wall takes away the sideways part
        // of the diagonal move and leaves the rest whole.
        Assert.Equal(10, Place(body).Y - y, 0.1f);
        Assert.Equal(-1, body.Transform.Position.Z);
        // MoveTo must not leave a velocity behind, or the body would drift on after the last
        // request.
        Assert.Equal(Vector2.Zero, body.Velocity);
    }

    [Fact]
    public void A_fast_body_moves_its_whole_distance_in_one_step_but_not_through_walls()
    {
        var body = Body("runner", 0, 0);
        // Asked for once, without a Walker, so the 30 units have to be covered by a single step.
        body.MoveTo(new(0, 30));
        Run(2);
        Assert.Equal(30, Place(body).Y, 0.01f);
        Box("wall", 0, 40, 10, 0.2f, Blocker);
        body.MoveTo(new(0, 60));
        Run(2);
        // The wall is only 0.2 thick and the goal lies far behind it. Its lower face is at 39.9,
        // so the body has to stop near 39.4.
        Assert.InRange(Place(body).Y, 39.3f, 39.45f);
    }

    [Fact]
    public void A_body_that_is_hardly_moving_any_more_stays_where_it_is()
    {
        Box("wall", 0, 5, 40, 2, Blocker);
        // The speeds fall from 1e-15 to about 1e-27. The smaller ones are not zero, but their
        // squares are too small for a float and become zero, which makes dividing by a computed
        // length dangerous.
        for (int i = 0; i < 60; i++) Body("pushed", i / 4f, 0).Velocity = new(MathF.Pow(10, -15 - i / 5f), MathF.Pow(10, -16 - i / 5f));
        Run(3);
        var bodies = new List<RigidBody>();
        Scenes.All(bodies);
        // Compares exactly, without a tolerance, and relies on Scenes.All listing the bodies in
        // the order in which they were made.
        Assert.Equal(Enumerable.Range(0, 60).Select(static i => new Vector2(i / 4f, 0)), bodies.Select(Place));
    }

    [Fact]
    public void Positions_are_interpolated_between_steps_exact_in_them_and_can_be_set_at_once()
    {
        var body = Body("walker", 0, 0);
        var walker = body.Object.Add<Walker>();
        walker.Speed = new(10, 0);
        // Four frames of 0.005 make one fixed step, so most of the following frames fall between
        // two steps.
        Run(4, 0.005f);
        float last = Place(body).X;
        for (int i = 0; i < 20; i++)
        {
            Run(1, 0.005f);
            // Speed 10 for 0.005 gives 0.05 in each frame, although the body itself moves 0.2 once
            // in four frames. The first nine frames are left out while the movement settles.
            if (i > 8) Assert.Equal(0.05f, Place(body).X - last, 3);
            last = Place(body).X;
        }
        for (int i = 1; i < walker.Places.Count; i++) Assert.Equal(0.2f, walker.Places[i].X - walker.Places[i - 1].X, 3);
        body.Transform.WorldPosition = new(100, 5, -1);
        // No frame has run since the position was set, so the collider must follow the transform
        // at once.
        Assert.Equal(body.Object.Get<Collider>(), Colliders.At(new(100, 5)));
        Run(1, 0.005f);
        // Exactly 100: a position that is set must not be blended with the one before it.
        Assert.Equal(100, Place(body).X);
        Run(4, 0.005f);
        // Places holds where a step began, so this shows that the simulation, too, went on from
        // the new position.
        Assert.Equal(100, walker.Places[^1].X);
    }

    [Fact]
    public void Speed_damping_impulses_and_turns_act_on_a_free_body()
    {
        var it = new SceneObject("prop");
        it.Add<BoxCollider>();
        var body = it.Add<RigidBody>();
        (body.Mass, body.Velocity, body.TurnSpeed) = (2, new(5, 0), 90);
        // 51 steps are 1.02 seconds, which gives about 5.1 units and 92 degrees; the tolerances
        // below allow for that extra step.
        Run(51);
        Assert.Equal(5, Place(body).X, 0.11f);
        Assert.Equal(90, body.Transform.WorldTurn, 2f);
        body.Impulse(new(-10, 4));
        // An impulse is divided by the mass: (-10, 4) / 2 = (-5, 2), added to (5, 0), leaves (0,
        // 2).
        Assert.Equal(new Vector2(0, 2), body.Velocity);
        body.Damping = 10;
        Run(50);
        Assert.InRange(body.Velocity.Length(), 0, 0.01f);
        // A kinematic body still moves by its own velocity, here one unit down in a second.
        body.Kind = BodyKind.Kinematic;
        body.Velocity = new(0, -1);
        float y = Place(body).Y;
        Run(50);
        Assert.Equal(-1, Place(body).Y - y, 0.05f);
    }

    [Fact]
    public void A_body_keeps_the_values_set_while_inactive_when_it_is_disabled_and_enabled()
    {
        // Inactive from the start, so the values below, some of them set twice, have to be kept
        // until the object is activated.
        var it = new SceneObject("prop") { IsActive = false };
        it.Add<CapsuleCollider>();
        var body = it.Add<RigidBody>();
        (body.Kind, body.FreezeTurn, body.Mass, body.Damping) = (BodyKind.Kinematic, true, 3, 2);
        (body.Kind, body.Damping, body.FreezeTurn, body.Velocity) = (BodyKind.Dynamic, 0, false, new(3, 0));
        body.Force(new(1, 0));
        body.Torque(1);
        body.Impulse(default);
        it.IsActive = true;
        Run(2);
        it.IsActive = false;
        Run();
        it.IsActive = true;
        it.Transform.Scale = new(-2, 2, 1);
        body.Enabled = false;
        Run();
        body.Enabled = true;
        Run(2);
        body.Impulse(new(3, 0));
        // The impulse of 3 on mass 3 adds 1 to the speed of 3. Rounding hides the small share of
        // the force applied at the start.
        Assert.Equal((3f, 4f), (body.Mass, MathF.Round(body.Velocity.X, 1)));
        // Four frames with the body at work, at 3 * 0.02 = 0.06 each, give 0.24. Moving in the two
        // switched-off frames as well would give 0.36.
        Assert.InRange(Place(body).X, 0.1f, 0.3f);
        // Nothing is compared from here on: the frames just have to run when a body has lost its
        // collider and when the whole object is gone.
        it.Get<CapsuleCollider>()!.DestroyNow();
        Run();
        it.DestroyNow();
        Run();
    }

    [Fact]
    public void A_gate_that_moves_or_opens_lets_bodies_pass()
    {
        var gate = Box("gate", 5, 0, 1, 10, Blocker);
        var body = Body("walker", 0, 0);
        body.Object.Add<Walker>().Speed = new(20, 0);
        Run(50);
        // The gate's left face at 4.5 less the radius gives 4; after the gate has moved by 3 the
        // same sum gives 7.
        Assert.InRange(Place(body).X, 3.9f, 4.05f);
        gate.Transform.Position = new(8, 0, 0);
        Run(50);
        Assert.InRange(Place(body).X, 6.9f, 7.05f);
        gate.Enabled = false;
        Run(10);
        // Ten steps of 20 * 0.02 = 0.4 bring the body about 4 units further, past the place of the
        // disabled gate.
        Assert.InRange(Place(body).X, 9, 12);
    }

    [Fact]
    public void A_gate_that_closes_on_a_body_pushes_it_out_and_does_not_hold_it()
    {
        var gate = Box("gate", 20, 0, 2, 10, Blocker);
        var body = Body("walker", 0, 0);
        Run(2);
        // The gate's right face comes to -1.2 + 1 = -0.2 while the body reaches back to -0.5, so
        // it has to be pushed at least 0.3 to the right.
        gate.Transform.Position = new(-1.2f, 0, 0);
        Run(50);
        Assert.InRange(Place(body).X, 0.25f, 0.6f);
        // Now the gate is centred on the body, so that walking out has to work from the deepest
        // overlap.
        gate.Transform.Position = new(Place(body).X, 0, 0);
        Run(2);
        body.Object.Add<Walker>().Speed = new(5, 0);
        Run(50);
        Assert.InRange(Place(body).X, 3, 7);
    }

    [Fact]
    public void Triggers_report_enter_stay_and_exit_but_no_exit_of_disabled_colliders()
    {
        var pad = Box("pad", 0, 0, 2, 2, trigger: true);
        pad.Object.Add<TriggerWitness>();
        // A solid box without a body lies in the pad all the time and must not appear in the
        // messages.
        Box("stone", 0, 0, 1, 1);
        var body = Body("p:1", 5, 0);
        Run(2);
        body.Transform.WorldPosition = Vector3.Zero;
        // The first touching step reports only the enter; stay follows in the later ones.
        Assert.Equal("pad+p:1 pad=p:1 pad=p:1", Run(3));
        body.Transform.WorldPosition = new(5, 0, 0);
        Assert.Equal("pad-p:1", Run(2));
        body.Transform.WorldPosition = Vector3.Zero;
        Assert.Equal("pad+p:1", Run());
        pad.Object.IsActive = false;
        // Switching off either side ends the contact silently, and switching it on again starts
        // with a new enter.
        Assert.Equal("", Run());
        pad.Object.IsActive = true;
        Assert.Equal("pad+p:1", Run());
        body.Object.IsActive = false;
        Assert.Equal("", Run());
        body.Object.IsActive = true;
        Assert.Equal("pad+p:1", Run());
        body.Object.DestroyNow();
        Assert.Equal("", Run());
    }

    [Fact]
    public void Both_sides_of_a_trigger_are_called_even_if_one_callback_destroys_the_other()
    {
        var tile = Box("tile", 0, 0, 4, 4, trigger: true);
        tile.Object.Add<TriggerWitness>();
        var body = Body("p:1", 0, 0);
        var ring = Box("ring", 0, 0, 2, 1, Entities, true);
        ring.Transform.SetParent(body.Transform);
        ring.Object.Add<TriggerWitness>();
        // The ring is a child of the body and overlaps its capsule, yet no message pairs these
        // two. Tile and ring are both triggers with a witness, so each reports the other.
        Assert.Equal("tile+p:1 tile+ring ring+tile", Run());
        // Switching the tile off and on forgets its contacts, so that the enters come again with
        // OnEnter set.
        tile.Object.IsActive = false;
        tile.Object.IsActive = true;
        tile.Object.Get<TriggerWitness>()!.OnEnter = other => other.Object.DestroyNow();
        // Destroying p:1 also destroys its child, the ring, so the pair of tile and ring has
        // nothing left to report.
        Assert.Equal("tile+p:1", Run());
        Assert.Equal("", Run());
    }

    [Fact]
    public void Queries_use_the_current_positions()
    {
        Box("far", 0, 0, 10, 10, z: 5);
        Box("near", 1, 0, 4, 4, Entities, z: -3);
        Box("door", 1, 0, 1, 1, Blocker, true, z: 1);
        var round = new SceneObject("round");
        round.Transform.Position = new(20, 0, 0);
        // The quarter turn makes the 6 by 2 capsule 2 wide and 6 high, as the bounds at the end
        // confirm.
        round.Transform.Angles = new(0, 0, 90);
        round.Add<CapsuleCollider>().Size = new(6, 2);
        var ring = new SceneObject("ring").Add<PolygonCollider>();
        ring.Transform.Position = new(-20, 0, 0);
        ring.Transform.Scale = new(-2, 2, 1);
        // The second path cuts a hole into the first. Scaled by 2, the hole reaches 2 units from
        // the centre: an upright box of side 3 reaches 1.5 and misses the ring, while one turned
        // by 45 degrees reaches 2.12 and touches it.
        ring.Paths = [new() { Points = [new(-3, -3), new(3, -3), new(3, 3), new(-3, 3)] },
            new() { Points = [new(-1, -1), new(1, -1), new(1, 1), new(-1, 1)] }];

        // Share is the fraction of the way at which a hit lies. It is printed only above zero, so
        // colliders that already contain the start appear without a number.
        string Names(int count) =>
            string.Join(" ", hits.Take(count).Select(hit => hit.Collider.Object.Name + (hit.Share > 0 ? $"@{hit.Share:0.##}" : "")));
        // The shift binds before the or, so this lets through layers 6 and 0 and leaves out "near"
        // on layer 9.
        var only = new QueryFilter(1 << Blocker | 1);
        (string Want, string Got)[] table =
        [
            ("near", Colliders.At(new(1, 0))!.Object.Name),
            ("far", Colliders.At(new(1, 0), 1)!.Object.Name),
            ("", Colliders.At(new(50, 0))?.Object.Name ?? ""),
            ("near door far", Names(Colliders.AllAt(new(1, 0), hits))),
            ("door far", Names(Colliders.AllAt(new(1, 0), hits, only))),
            ("near far", Names(Colliders.AllAt(new(1, 0), hits, new(uint.MaxValue, triggers: false)))),
            ("near door", Names(Colliders.AllAt(new(1, 0), hits.AsSpan(0, 2)))),
            ("far@0.17 near@0.3 door@0.35 round@0.97", Names(Colliders.Ray(new(-10, 0), new(20, 0), hits))),
            ("far near door", Names(Colliders.Ray(new(1, 0), new(1, 20), hits))),
            ("far near door", Names(Colliders.Ray(new(1, 0), new(1, 0), hits))),
            ("round@0.5", Names(Colliders.Ray(new(20, 8), new(20, -2), hits))),
            ("round@0.4", Names(Colliders.Circle(new(20, 8), 1, new(20, -2), hits))),
            ("far", Names(Colliders.Box(new(-4, 0), new(1, 1), 45, hits))),
            ("round", Names(Colliders.Box(new(18.6f, 0), new(1, 1), 45, hits))),
            ("", Names(Colliders.Box(new(18.2f, 0), new(1, 1), 45, hits))),
            ("", Names(Colliders.AllAt(new(-20, 0), hits))),
            ("ring", Names(Colliders.AllAt(new(-16, 0), hits))),
            ("", Names(Colliders.Box(new(-20, 0), new(3, 3), 0, hits))),
            ("ring", Names(Colliders.Box(new(-20, 0), new(3, 3), 45, hits))),
            ("far near", Names(Colliders.Touching(Colliders.At(new(1, 0), 1 << Blocker)!, hits))),
        ];
        // Shares follow from the faces: the ray from -10 to 20 meets "far" at -5, after 5 of 30
        // units, hence 0.17. The circle of radius 1 touches the capsule's top at 3 with its centre
        // at 4, after 4 of 10 units, hence 0.4.
        foreach (var (want, got) in table) Assert.Equal(want, got);

        Colliders.Ray(new(-10, 1), new(0, 1), hits, new(1));
        Assert.Equal((new Vector2(-5, 1), new Vector2(-1, 0)), (hits[0].Point, hits[0].Normal));
        Colliders.HitFromInside = false;
        // The start lies inside three boxes, which no longer count. The capsule's face at 19 is 18
        // of 36 units away.
        Assert.Equal("round@0.5", Names(Colliders.Ray(new(1, 0), new(37, 0), hits)));
        Assert.Equal(new Vector2(20, 3), round.Get<Collider>()!.Closest(new(20, 9)));
        Assert.Equal(new Rect(19, -3, 2, 6), round.Get<Collider>()!.Bounds);
    }

    [Fact]
    public void A_crowd_of_walkers_leaves_no_garbage()
    {
        for (int i = 0; i < 40; i++)
        {
            var body = Body($"p:{i}", i * 0.7f, i % 5);
            body.Object.Add<BoxCollider>().IsTrigger = true;
            if (i % 2 == 0) body.Object.Add<Walker>().Speed = new(i % 4 == 0 ? 3 : -3, 0.5f);
        }
        // QuietTrigger takes the place of TriggerWitness, whose messages would allocate strings.
        for (int i = 0; i < 10; i++) Box("pad", i * 3, 2, 1, 1, trigger: true).Object.Add<QuietTrigger>();
        Box("wall", 20, 0, 1, 20, Blocker);
        var walkers = new List<Walker>();
        Scenes.All(walkers);
        // Places grows by one entry in each step, and with room for 2000 the list need not be
        // enlarged during the 600 frames.
        foreach (var walker in walkers) walker.Places.Capacity = 2000;
        long before = 0;
        for (int i = 0; i < 600; i++)
        {
            // The first 300 frames let buffers and caches grow; only the later ones are measured,
            // and only on this thread.
            if (i == 300) before = GC.GetAllocatedBytesForCurrentThread();
            // Turning round every 100 frames keeps the crowd together, so that contacts keep
            // beginning and ending.
            if (i % 100 == 0)
                foreach (var walker in walkers) walker.Speed = -walker.Speed;
            host.RunFrame(0.02f);
            Colliders.At(new(i, 0));
            Colliders.Ray(new(0, 0), new(i, 5), hits);
            Colliders.Circle(new(0, 0), 1, new(i, 5), hits);
            Colliders.Box(new(i, 0), new(3, 3), 30, hits);
        }
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    sealed class QuietTrigger : Component, ITrigger
    {
        public void Enter(Collider other) { }
        public void Stay(Collider other) { }
        public void Exit(Collider other) { }
    }
}
