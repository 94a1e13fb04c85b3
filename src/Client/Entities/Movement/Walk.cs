using System.Numerics;

namespace Everglow.Entities.Movement;

/// <summary>Walks monsters, pets and things in straight lines.</summary>
public sealed class Walk : Component
{
    public enum WalkingDirection { NORTH, SOUTH, EAST, WEST }

    const float Push = 0.15f;

    public float speed = 14;
    /// <summary>Never walks or turns.</summary>
    public bool IsStatic;
    public bool shouldFacePlayer;
    [CodeOnly] public bool isPet;
    [CodeOnly] public WalkingDirection Facing = WalkingDirection.EAST;
    WalkingDirection heading = WalkingDirection.NORTH;
    Vector3 target, origScale;
    bool hasScale, isOrdered;
    Routine? way;

    public bool isWalking { get; private set; }

    public event Action? startWalking;
    public event Action? stopWalking;

    protected override void OnEnabled()
    {
        if (!hasScale) (origScale, hasScale) = (Transform.Scale, true);
        Facing = Transform.Scale.X < 0 ? WalkingDirection.WEST : WalkingDirection.EAST;
    }

    /// <summary>The size that it keeps when it turns.</summary>
    public void SetBaseScale(Vector3 scale)
    {
        (origScale, hasScale) = (scale, true);
        Transform.Scale = new(MathF.CopySign(scale.X, Transform.Scale.X), scale.Y, 1);
    }

    public void walkTo(Vector3 place) => walkTo(place, speed);

    /// <summary>Walks to a place beside it.</summary>
    /// <param name="serverAuthored">The server has ordered it, so walls are its business.</param>
    public void walkTo(Vector3 place, float walkSpeed, bool serverAuthored = false)
    {
        isOrdered = serverAuthored;
        if (IsStatic) return;
        if (Num.Near(place, Transform.Position))
        {
            StopWalking();
            return;
        }
        target = place;
        LookAt(place.X);
        heading = place.Y < Transform.Position.Y ? WalkingDirection.SOUTH : WalkingDirection.NORTH;
        if (ScanForBlockers()) return;
        if (!Object.IsActiveInScene)
        {
            StopWalking();
            return;
        }
        way?.Stop();
        isWalking = true;
        way = Run(Go(walkSpeed));
        startWalking?.Invoke();
    }

    IEnumerator<Wait> Go(float walkSpeed)
    {
        var start = Transform.Position;
        float time = Vector3.Distance(target, start) / walkSpeed;
        for (float elapsed = 0; elapsed < time; elapsed += Clock.Delta)
        {
            Transform.Position = Vector3.Lerp(start, target, elapsed / time);
            yield return Wait.NextFrame;
        }
        Transform.Position = target;
        EndTween();
    }

    public void StopWalking()
    {
        target = Transform.WorldPosition;
        EndTween();
    }

    void EndTween()
    {
        way?.Stop();
        (way, isWalking, isOrdered) = (null, false, false);
        stopWalking?.Invoke();
    }

    /// <summary>Turns towards a place beside it.</summary>
    public void LookAt(float x)
    {
        if (IsStatic) return;
        // A pet's follower decides for it.
        if (!isPet) Facing = x < Transform.Position.X ? WalkingDirection.WEST : WalkingDirection.EAST;
        float size = MathF.Abs(Transform.Scale.X);
        Transform.Scale = new(Facing == WalkingDirection.WEST ? -size : size, origScale.Y, 1);
    }

    protected override void OnUpdate()
    {
        if (isWalking) ScanForBlockers();
    }

    /// <summary>Steps back from a wall that it runs into, and stops.</summary>
    bool ScanForBlockers()
    {
        if (IsStatic || isPet || isOrdered) return false;
        bool Hits(float x, float y)
        {
            var from = new Vector2(Transform.WorldPosition.X, Transform.WorldPosition.Y);
            return Blockers.InWay(from, from + new Vector2(x, y));
        }
        var back = heading == WalkingDirection.NORTH && Hits(0, 0.25f) ? new Vector3(0, -Push, 0)
            : heading == WalkingDirection.SOUTH && Hits(0, -0.25f) ? new Vector3(0, Push, 0)
            : Facing == WalkingDirection.WEST && Hits(-1, 0) ? new Vector3(Push, 0, 0)
            : Facing == WalkingDirection.EAST && Hits(1, 0) ? new Vector3(-Push, 0, 0) : default;
        if (back == default) return false;
        Transform.WorldPosition += back;
        StopWalking();
        return true;
    }
}
