using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using nkast.Aether.Physics2D.Dynamics;
using Point = nkast.Aether.Physics2D.Common.Vector2;

namespace Everglow.Engine.Physics;

/// <summary>Whether walls stop a body.</summary>
public enum BodyKind { Dynamic, Kinematic }

/// <summary>Moves its object in fixed steps, with the colliders on it and below it.</summary>
[ForArchives]
public sealed class RigidBody : Component
{
    // The position after the last step, the one before, and the one last written to the transform.
    Vector2 exact, before, written;
    float exactTurn, turnBefore, writtenTurn;
    Vector2? goal;
    // Speed and damping to restore after a step towards the goal.
    Vector2 ownSpeed;
    float ownDamping;

    internal Body Body { get; } = new() { BodyType = BodyType.Dynamic };
    internal Vector2 Exact => exact;
    /// <summary>Its colliders that walls stop.</summary>
    internal List<Collider> Forms { get; } = [];

    public BodyKind Kind
    {
        get => Body.BodyType == BodyType.Dynamic ? BodyKind.Dynamic : BodyKind.Kinematic;
        set
        {
            if (value == Kind) return;
            Body.BodyType = value == BodyKind.Dynamic ? BodyType.Dynamic : BodyType.Kinematic;
            Weigh();
            Colliders.ForgetOwners();
        }
    }

    /// <summary>Units per second.</summary>
    public Vector2 Velocity
    {
        get => new(Body.LinearVelocity.X, Body.LinearVelocity.Y);
        set => Body.LinearVelocity = new(value.X, value.Y);
    }

    /// <summary>Degrees per second, counter-clockwise.</summary>
    public float TurnSpeed
    {
        get => Body.AngularVelocity * Num.Degrees;
        set => Body.AngularVelocity = value * Num.Radians;
    }

    public float Mass
    {
        get;
        set
        {
            field = Math.Max(value, 0.0001f);
            Weigh();
        }
    } = 1;

    /// <summary>How fast its speed and its rotation decrease.</summary>
    public float Damping
    {
        get => Body.LinearDamping;
        set => Body.LinearDamping = Body.AngularDamping = value;
    }

    /// <summary>Kept for content only: there is no gravity.</summary>
    public float GravityScale { get; set; } = 1;

    public bool FreezeTurn
    {
        get => Body.FixedRotation;
        set
        {
            Body.FixedRotation = value;
            Weigh();
        }
    }

    /// <summary>Applies a force for one step.</summary>
    public void Force(Vector2 force) => Body.ApplyForce(new Point(force.X, force.Y));
    /// <summary>Changes its speed at once, by the impulse divided by the mass.</summary>
    public void Impulse(Vector2 impulse) => Body.ApplyLinearImpulse(new Point(impulse.X, impulse.Y));
    /// <summary>Applies a torque for one step.</summary>
    public void Torque(float torque) => Body.ApplyTorque(torque);

    /// <summary>Moves there in the next fixed step, as far as walls allow. Its speed stays the same.</summary>
    public void MoveTo(Vector2 world) => goal = world;

    /// <summary>How far it would get if it moved that way now; it slides along walls.</summary>
    public Vector2 PastWalls(Vector2 way) => Bodies.PastWalls(this, way);

    protected override void OnEnabled()
    {
        if (Bodies.TryAdd(this)) Take(Transform.WorldPosition, Transform.WorldTurn);
        else Enabled = false;
    }

    protected override void OnDisabled()
    {
        goal = null;
        Bodies.Remove(this);
    }

    /// <summary>Distributes the mass over its solid shapes.</summary>
    internal void Weigh()
    {
        if (Kind != BodyKind.Dynamic) return;
        Body.ResetMassData();
        float whole = Body.Mass, inertia = Body.Inertia;
        Body.Mass = Mass;
        if (!FreezeTurn && whole > 0 && inertia > 0) Body.Inertia = inertia * Mass / whole;
    }

    void Take(Vector3 at, float turn)
    {
        exact = before = written = new(at.X, at.Y);
        exactTurn = turnBefore = writtenTurn = turn;
        Body.SetTransform(new Point(exact.X, exact.Y), turn * Num.Radians);
    }

    /// <summary>Uses the transform's position if other code has changed it since the last step.</summary>
    internal void TakeWritten()
    {
        var at = Transform.WorldPosition;
        float turn = Transform.WorldTurn;
        if (Vector2.DistanceSquared(written, new(at.X, at.Y)) > 1e-8f || Math.Abs(turn - writtenTurn) > 1e-3f) Take(at, turn);
    }

    internal void ShowExact() => Write(exact, exactTurn);
    internal void ShowBetween(float share) => Write(Vector2.Lerp(before, exact, share), turnBefore + (exactTurn - turnBefore) * share);

    void Write(Vector2 at, float turn)
    {
        if (at != written)
        {
            var local = Transform.Parent is { } parent ? parent.ToLocal(at) : at;
            Transform.Position = new(local, Transform.Position.Z);
            written = new(Transform.WorldPosition.X, Transform.WorldPosition.Y);
        }
        if (turn == writtenTurn) return;
        Transform.WorldTurn = turn;
        writtenTurn = Transform.WorldTurn;
    }

    /// <summary>Sets the speed that reaches the goal in this step.</summary>
    internal void BeginStep(float seconds)
    {
        if (goal is not { } to) return;
        (ownSpeed, ownDamping) = (Velocity, Body.LinearDamping);
        (Velocity, Body.LinearDamping) = ((to - exact) / seconds, 0);
    }

    internal void EndStep()
    {
        (before, turnBefore) = (exact, exactTurn);
        if (goal != null)
        {
            goal = null;
            Body.LinearDamping = ownDamping;
            Velocity = ownSpeed;
        }
        exact = new(Body.Position.X, Body.Position.Y);
        exactTurn = Body.Rotation * Num.Degrees;
        ShowExact();
    }
}
