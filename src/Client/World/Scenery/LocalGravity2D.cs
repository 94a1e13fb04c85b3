using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Figures;

namespace Everglow.World;

/// <summary>Lets a thing fall to a floor of its own, and hop when the player kicks it.</summary>
/// <remarks>What lies higher in the picture is higher in the air.</remarks>
[LooksOnly, ForArchives]
public sealed class LocalGravity2D : Component, ITrigger
{
    public enum BottomMode { AutoColliderBottom, ManualLocalOffset, ManualMarkerTransform }
    public enum RotationLimitMode { Freeze, ClampAroundInitial, SpringUpright }

    const float TurnLeft = 0.25f;
    static readonly Vector2 ShadowShrinks = new(0.35f, 0.2f);

    public Vector2 gravity = new(0, -9.81f);
    public float scale = 1;
    public bool startWithInitialFallSpeed;
    public float initialFallSpeed = -20;
    /// <summary>The height of its floor in the world, and the gap that stays above it.</summary>
    public float floorY, skin = 0.002f;
    public BottomMode bottomMode;
    public float localBottomYOffset = -0.5f;
    public Transform? bottomMarker;
    /// <summary>Whether it bounces, once, if it lands fast enough.</summary>
    public bool bounceOnFirstLand = true;
    public float bounceUpSpeed = 4, minImpactSpeed = 1;
    public RotationLimitMode rotationMode = RotationLimitMode.ClampAroundInitial;
    public float maxTiltDegrees = 12, uprightSpring = 12, uprightDamping = 2, maxAngularSpeed = 360;
    public Transform? shadowTransform;
    public SpriteRenderer? shadowSprite;
    public float shadowZOffset;
    public Vector2 shadowBaseScale = Vector2.One, shadowMinScale = new(0.4f, 0.2f), shadowMaxScale = Vector2.One;
    public float shadowAlphaPerUnit = 0.4f;
    /// <summary>Whether the player can kick it.</summary>
    public bool usePunt;
    /// <summary>The layer of those who kick. They meet it through a trigger, since bodies meet nothing but walls.</summary>
    public string puntLayerName = "Player";
    public float puntImpulse = 4, puntImpulsePerSpeed = 0.35f, puntUpBonus = 1;
    public float puntMinImpactSpeed = 0.5f, puntMaxSpeed = 20, puntCooldown = 0.05f;
    /// <summary>The number of another layer of those who kick.</summary>
    public int puntLayer;

    static readonly QueryFilter Players = new(Layers.Mask("Player"));
    static readonly Hit[] Touched = new Hit[1];

    RigidBody body = null!;
    Collider? form;
    ZOffset? order;
    bool hasBounced;
    float initialZ, lastPuntTime = float.NegativeInfinity;

    float Floor => floorY + skin;

    float Bottom => bottomMode switch
    {
        BottomMode.ManualMarkerTransform => (bottomMarker.OrNull() ?? Transform).WorldPosition.Y,
        BottomMode.ManualLocalOffset => Transform.ToWorld(new Vector2(0, localBottomYOffset)).Y,
        _ => form.IsAlive() ? form.Bounds.Y : Transform.WorldPosition.Y,
    };

    protected override void OnCreated()
    {
        body = Object.Get<RigidBody>() ?? Object.Add<RigidBody>();
        (form, order, initialZ) = (Object.Get<Collider>(), Object.Get<ZOffset>(), Transform.WorldTurn);
    }

    protected override void OnEnabled()
    {
        if (startWithInitialFallSpeed) body.Velocity = body.Velocity with { Y = -MathF.Abs(initialFallSpeed) };
        hasBounced = false;
        ShowHeight();
    }

    protected override void OnFixedStep()
    {
        if (body.Velocity.Y <= 0 && Bottom + Clock.FixedDelta * body.Velocity.Y <= Floor) Land();
        else if (form == null || Colliders.Touching(form, Touched, Players) == 0) body.Force(gravity * scale * body.Mass);
        LimitTurn();
    }

    void Land()
    {
        Transform.WorldPosition += new Vector3(0, Floor - Bottom, 0);
        bool bounces = bounceOnFirstLand && !hasBounced && -body.Velocity.Y >= minImpactSpeed;
        hasBounced |= bounces;
        body.Velocity = body.Velocity with { Y = bounces ? MathF.Abs(bounceUpSpeed) : 0 };
    }

    void LimitTurn()
    {
        float tilt = MathF.IEEERemainder(Transform.WorldTurn - initialZ, 360);
        float most = rotationMode == RotationLimitMode.Freeze ? 0 : maxTiltDegrees;
        if (rotationMode == RotationLimitMode.SpringUpright) body.Torque(-uprightSpring * tilt - uprightDamping * body.TurnSpeed);
        if (maxAngularSpeed > 0) body.TurnSpeed = Math.Clamp(body.TurnSpeed, -maxAngularSpeed, maxAngularSpeed);
        if (MathF.Abs(tilt) <= most) return;
        Transform.WorldTurn = initialZ + MathF.CopySign(most, tilt);
        body.TurnSpeed *= rotationMode == RotationLimitMode.SpringUpright ? TurnLeft : 0;
    }

    protected override void OnLateUpdate() => ShowHeight();

    /// <summary>It passes before and behind people by the place of its shadow.</summary>
    void ShowHeight()
    {
        var at = Transform.WorldPosition;
        if (order != null) order.yOffset = at.Y - floorY;
        if (!shadowTransform.IsAlive()) return;
        float height = MathF.Max(Bottom - Floor, 0);
        shadowTransform.WorldPosition = new(at.X, floorY, at.Z + shadowZOffset);
        shadowTransform.Scale = new(Vector2.Clamp(shadowBaseScale - ShadowShrinks * height, shadowMinScale, shadowMaxScale),
            shadowTransform.Scale.Z);
        if (shadowSprite.IsAlive() && shadowAlphaPerUnit > 0)
            shadowSprite.Color = shadowSprite.Color with { A = Num.Clamp01(1 - height * shadowAlphaPerUnit) };
    }

    void ITrigger.Enter(Collider other) => Kick(other);
    void ITrigger.Stay(Collider other) => Kick(other);
    void ITrigger.Exit(Collider other) { }

    void Kick(Collider by)
    {
        if (!IsRunning || !usePunt || Clock.Now - lastPuntTime < puntCooldown) return;
        if (by.Object.Layer != puntLayer && by.Object.Layer != Layers.Find(puntLayerName)) return;
        var at = new Vector2(Transform.WorldPosition.X, Transform.WorldPosition.Y);
        var way = at - Vector2.Clamp(at, by.Bounds.Min, by.Bounds.Max);
        way = way.LengthSquared() < 0.000001f ? Vector2.UnitY : Vector2.Normalize(way);
        float speed = MathF.Max(Vector2.Dot(way, body.Velocity), puntMinImpactSpeed);
        body.Impulse(way * (puntImpulse + puntImpulsePerSpeed * speed) + new Vector2(0, puntUpBonus));
        if (puntMaxSpeed > 0 && body.Velocity.Length() > puntMaxSpeed) body.Velocity = Vector2.Normalize(body.Velocity) * puntMaxSpeed;
        lastPuntTime = Clock.Now;
    }
}

/// <summary>Keeps a shadow under something that moves.</summary>
[LooksOnly, ForArchives]
public sealed class ShadowFollower : Component
{
    public Transform? target;
    public Vector2 worldOffset = new(0, -0.15f);
    public bool freezeRotation = true;

    protected override void OnLateUpdate()
    {
        if (!target.IsAlive()) return;
        Transform.WorldPosition = new(target.WorldPosition.X + worldOffset.X, target.WorldPosition.Y + worldOffset.Y, 0);
        if (freezeRotation) Transform.WorldTurn = 0;
    }
}
