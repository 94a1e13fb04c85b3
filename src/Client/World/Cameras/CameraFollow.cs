using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Entities;

namespace Everglow.World;

/// <summary>Keeps the game's camera on its target and inside the bounds of the cell.</summary>
[RunOrder(-90)]
public sealed class CameraFollow : Component
{
    const float RigidTime = 0.4f, Swiftness = 15;

    public Transform? Target;
    /// <summary>How far the target may move up and down before the camera follows, unless that is locked.</summary>
    public float deadZone = 1;
    public BoxCollider? confiner;
    public bool lockYToScreen = true;
    public bool IsEnabled = true;
    [CodeOnly] public Vector3 ShakeOffset;

    Camera? cam;
    Vector3 targetPosition;
    float lerpDelay = RigidTime;

    protected override void OnCreated() => cam = Object.Get<Camera>();

    /// <summary>Makes the game's camera follow an entity.</summary>
    public static void Follow(Entity it)
    {
        if (it.isMainPlayer && Camera.Main?.Object.Get<CameraFollow>() is { } follow) follow.Target = it.eGO?.Transform;
    }

    /// <summary>Follows without delay for a short time, because the target was moved abruptly.</summary>
    public void DelayLerp() => lerpDelay = RigidTime;

    protected override void OnLateUpdate()
    {
        if (!IsEnabled || cam == null || !Target.IsAlive()) return;
        var (aim, now) = (Target.WorldPosition, Transform.WorldPosition);
        if (lerpDelay > 0)
        {
            targetPosition = aim;
            lerpDelay -= Clock.Delta;
        }
        else targetPosition = Vector3.Lerp(targetPosition, aim, Math.Clamp(Clock.Delta * Swiftness, 0, 1));
        if (!lockYToScreen && MathF.Abs(aim.Y - now.Y) > deadZone * cam.Aspect * 0.5f)
            targetPosition.Y = aim.Y - (aim.Y >= now.Y ? deadZone : -deadZone);
        var place = new Vector2(targetPosition.X + ShakeOffset.X, targetPosition.Y + ShakeOffset.Y);
        if (confiner.IsAlive()) place = Confine(place) + new Vector2(ShakeOffset.X, ShakeOffset.Y);
        Transform.WorldPosition = new(place, now.Z + ShakeOffset.Z);
    }

    /// <summary>The nearest position in which the camera sees nothing outside of the cell.</summary>
    public Vector2 Confine(Vector2 place)
    {
        if (cam == null || !confiner.IsAlive()) return place;
        var bounds = confiner.Bounds;
        float height = cam.Size, width = height * cam.Aspect;
        return new(Within(place.X, bounds.X, bounds.Max.X, width), Within(place.Y, bounds.Y, bounds.Max.Y, height));
    }

    /// <summary>Clamps the camera so that its view stays inside the bounds; if the view is larger, it is centred.</summary>
    static float Within(float at, float from, float to, float half) =>
        from + half >= to - half ? (from + to) / 2 : Math.Clamp(at, from + half, to - half);
}
