using System.Numerics;
using Everglow.Engine.Animation;

namespace Everglow.World;

/// <summary>Lets scenery travel between two points, straight or in waves, and face where it goes.</summary>
[LooksOnly]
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
    float elapsed, delay, frequency, amplitude;
    bool movesToEnd = true;
    PathShape shape;

    protected override void OnCreated()
    {
        (baseScale, shape) = (Transform.Scale, pathShape);
        RerollWave();
        if (randomizeStart)
        {
            movesToEnd = Random.Shared.Next(2) == 0;
            elapsed = Chance.Between(0, duration);
        }
        Show();
        delay = Chance.Between(startDelayMin, startDelayMax);
        if (delay > 0) ShowAnimated(false);
        else PlayClip();
    }

    protected override void OnUpdate()
    {
        if (delay > 0)
        {
            delay -= Clock.Delta;
            if (delay > 0) return;
            ShowAnimated(true);
            PlayClip();
        }
        elapsed += Clock.Delta;
        Show();
        if (elapsed >= duration) Turn();
    }

    void Turn()
    {
        (elapsed, movesToEnd) = (0, !movesToEnd);
        RerollWave();
        if (alternatePathShape) shape = shape == pathShape ? alternatePathShapeType : pathShape;
    }

    void RerollWave() => (frequency, amplitude) = (Chance.Between(frequencyMin, frequencyMax), Chance.Between(amplitudeMin, amplitudeMax));

    void Show()
    {
        (start, end) = (PointOf(startTransform, startPoint), PointOf(endTransform, endPoint));
        Transform.Position = CurrentPosition();
        Transform.Scale = CurrentScale();
    }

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
        float along = movesToEnd ? eased : 1 - eased;
        var at = Vector3.Lerp(start, end, Num.Clamp01(along));
        return shape == PathShape.Line ? at : at + WaveAt(along);
    }

    Vector3 WaveAt(float along)
    {
        var way = new Vector2(end.X - start.X, end.Y - start.Y);
        var aside = way.LengthSquared() > 0.0001f ? Vector2.Normalize(new(-way.Y, way.X)) : Vector2.UnitY;
        var (sin, cos) = MathF.SinCos(along * frequency * MathF.Tau);
        return new(aside * (waveCurve.At(along) * amplitude * (shape == PathShape.Sine ? sin : cos)), 0);
    }

    Vector3 CurrentScale()
    {
        bool facesRight = flipToFaceDirection ? (movesToEnd ? end.X >= start.X : start.X >= end.X) != spriteOriginallyFlipped
            : baseScale.X >= 0;
        float nearer = heightAltersScale ? heightScalePerUnit * ((start.Y + end.Y) / 2 - Transform.Position.Y) : 0;
        var size = (new Vector3(MathF.Abs(baseScale.X), baseScale.Y, baseScale.Z) + new Vector3(nearer)) * generalScale;
        return facesRight ? size : size with { X = -size.X };
    }

    void PlayClip()
    {
        if (animator.IsAlive() && animationName != "") animator.Play(animationName);
    }

    void ShowAnimated(bool show)
    {
        if (animator.IsAlive() && animator.Object != Object) animator.Object.IsActive = show;
    }
}
