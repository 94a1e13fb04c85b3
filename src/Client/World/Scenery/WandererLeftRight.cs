using System.Numerics;
using Everglow.Engine.Animation;

namespace Everglow.World;

/// <summary>Lets scenery travel between two points, straight or in waves, and face where it goes.</summary>
[LooksOnly, ForArchives]
public sealed class WandererLeftRight : Component
{
    public enum PositionSource { UseCoordinates, UseTransforms }
    public enum PathShape { Line, Sine, Cosine }

    const float ShortestWay = 0.01f;

    /// <summary>What plays an animation while it travels.</summary>
    public Animator? animator;
    public string animationName = "";
    public PositionSource positionSource;
    /// <summary>The two ends, relative to the parent.</summary>
    public Vector3 startPoint, endPoint;
    /// <summary>The two ends as objects, which may move.</summary>
    public Transform? startTransform, endTransform;
    /// <summary>Seconds from one end to the other.</summary>
    public float duration = 2;
    public Curve movementCurve = new(new(0, 0, 0, 0), new(1, 1, 0, 0));
    public PathShape pathShape;
    /// <summary>Whether every other way has another shape.</summary>
    public bool alternatePathShape;
    public PathShape alternatePathShapeType = PathShape.Sine;
    /// <summary>Waves from end to end.</summary>
    public float frequencyMin = 1, frequencyMax = 1;
    public float amplitudeMin = 0.5f, amplitudeMax = 0.5f;
    /// <summary>How high the waves are at each place of the path.</summary>
    public Curve waveCurve = new(new(0, 1), new(1, 1));
    public float generalScale = 1;
    /// <summary>Whether it is larger where it is lower, as if it were nearer.</summary>
    public bool heightAltersScale;
    public float heightScalePerUnit = 0.1f;
    public bool flipToFaceDirection = true;
    /// <summary>Whether it is drawn facing left.</summary>
    public bool spriteOriginallyFlipped;
    public float startDelayMin, startDelayMax;
    /// <summary>Whether it begins anywhere on its way.</summary>
    public bool randomizeStart = true;

    Vector3 baseScale, start, end;
    float elapsed, delay, resolvedFrequency, resolvedAmplitude;
    bool movingToEnd = true;
    PathShape resolvedPathShape;

    protected override void OnCreated()
    {
        (baseScale, resolvedPathShape) = (Transform.Scale, pathShape);
        RerollWave();
        if (randomizeStart)
        {
            movingToEnd = Random.Shared.Next(2) == 0;
            elapsed = Chance.Between(0, duration);
        }
        Move();
        delay = Chance.Between(startDelayMin, startDelayMax);
        if (delay > 0) SetAnimationObjectActive(false);
        else PlayClip();
    }

    protected override void OnUpdate()
    {
        if (delay > 0)
        {
            delay -= Clock.Delta;
            if (delay > 0) return;
            SetAnimationObjectActive(true);
            PlayClip();
        }
        elapsed += Clock.Delta;
        Move();
        if (elapsed >= duration) Turn();
    }

    void Turn()
    {
        (elapsed, movingToEnd) = (0, !movingToEnd);
        RerollWave();
        if (alternatePathShape) resolvedPathShape = resolvedPathShape == pathShape ? alternatePathShapeType : pathShape;
    }

    void RerollWave()
    {
        resolvedFrequency = Chance.Between(frequencyMin, frequencyMax);
        resolvedAmplitude = Chance.Between(amplitudeMin, amplitudeMax);
    }

    void Move()
    {
        (start, end) = (StartPoint, EndPoint);
        Transform.Position = CurrentPosition();
        UpdateFacing();
    }

    Vector3 StartPoint => PointOf(startTransform, startPoint);
    Vector3 EndPoint => PointOf(endTransform, endPoint);

    Vector3 PointOf(Transform? it, Vector3 coordinates)
    {
        if (positionSource != PositionSource.UseTransforms || !it.IsAlive()) return coordinates;
        var at = it.WorldPosition;
        return Transform.Parent is { } parent ? new(parent.ToLocal(new Vector2(at.X, at.Y)), coordinates.Z) : at;
    }

    Vector3 CurrentPosition()
    {
        float eased = movementCurve.At(Num.Clamp01(elapsed / MathF.Max(duration, ShortestWay)));
        // Measured from the start, so that the waves stay where they are on the way back.
        float along = movingToEnd ? eased : 1 - eased;
        var at = Vector3.Lerp(start, end, Num.Clamp01(along));
        return resolvedPathShape == PathShape.Line ? at : at + WaveOffset(along);
    }

    Vector3 WaveOffset(float along)
    {
        var way = new Vector2(end.X - start.X, end.Y - start.Y);
        var aside = way.LengthSquared() > 0.0001f ? Vector2.Normalize(new(-way.Y, way.X)) : Vector2.UnitY;
        var (sin, cos) = MathF.SinCos(along * resolvedFrequency * MathF.Tau);
        return new(aside * (waveCurve.At(along) * resolvedAmplitude * (resolvedPathShape == PathShape.Sine ? sin : cos)), 0);
    }

    void UpdateFacing()
    {
        bool facesRight = flipToFaceDirection ? (movingToEnd ? end.X >= start.X : start.X >= end.X) != spriteOriginallyFlipped
            : baseScale.X >= 0;
        float nearer = heightAltersScale ? heightScalePerUnit * ((start.Y + end.Y) / 2 - Transform.Position.Y) : 0;
        var size = (new Vector3(MathF.Abs(baseScale.X), baseScale.Y, baseScale.Z) + new Vector3(nearer)) * generalScale;
        Transform.Scale = facesRight ? size : size with { X = -size.X };
    }

    void PlayClip()
    {
        if (animator.IsAlive() && animationName != "") animator.Play(animationName);
    }

    void SetAnimationObjectActive(bool show)
    {
        if (animator.IsAlive() && animator.Object != Object) animator.Object.IsActive = show;
    }
}
