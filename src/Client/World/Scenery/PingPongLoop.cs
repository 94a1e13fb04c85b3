using System.Numerics;
using Everglow.Engine.Animation;

namespace Everglow.World;

/// <summary>Moves scenery out and back for ever.</summary>
/// <remarks>Each way takes a little longer or shorter, so that many copies never move in step.</remarks>
public abstract class PingPongLoop : Component
{
    public enum TweenMode
    {
        /// <summary>The way out is the way in, played backwards.</summary>
        Single,
        /// <summary>Each way has its own time and ease.</summary>
        Separated,
    }

    const float MinLegDuration = 0.01f;
    const int EaseSearchSteps = 20;

    public bool animate;
    public TweenMode tweenMode;
    /// <summary>Whether it begins anywhere on its way.</summary>
    public bool randomizeStart = true;
    /// <summary>Seconds.</summary>
    public float inDuration = 0.5f, outDuration = 0.5f, durationVariation = 0.1f;
    public Ease inEase = Ease.InOutSine, outEase = Ease.InOutSine;

    Vector3 legStart, legEnd;
    float elapsed, length;
    bool isPlaying, onInLeg;

    /// <summary>What it changes: a position, a scale, or an angle in x.</summary>
    protected abstract Vector3 Shown { get; set; }
    /// <summary>What it shows while it does not move.</summary>
    protected abstract Vector3 Rest { get; }
    /// <summary>How far the end of a way may lie from where it is set.</summary>
    protected abstract float Variation { get; }
    protected abstract Vector3 EndOf(bool wayIn, float variation);
    /// <summary>The share of its first way that is over when it begins.</summary>
    protected virtual float FirstShare => 0;

    protected override void OnUpdate()
    {
        if (animate != isPlaying)
        {
            if (animate) Play();
            else Stop();
        }
        if (!isPlaying) return;
        elapsed += Clock.Delta;
        ShowProgress();
        if (elapsed >= length) StartLeg(!onInLeg, 0);
    }

    protected override void OnDisabled() => Stop();

    void Play()
    {
        isPlaying = true;
        bool wayIn = !randomizeStart || Random.Shared.Next(2) == 0;
        Shown = EndOf(!wayIn, 0);
        StartLeg(wayIn, randomizeStart ? Random.Shared.NextSingle() : FirstShare);
        ShowProgress();
    }

    void Stop()
    {
        if (!isPlaying) return;
        isPlaying = false;
        Shown = Rest;
    }

    void StartLeg(bool wayIn, float share)
    {
        onInLeg = wayIn;
        (legStart, legEnd) = (Shown, EndOf(wayIn, Chance.Between(-Variation, Variation)));
        float set = wayIn || tweenMode == TweenMode.Single ? inDuration : outDuration;
        length = MathF.Max(set + Chance.Between(-durationVariation, durationVariation), MinLegDuration);
        elapsed = share > 0 ? length * TimeAtEasedFraction(share) : 0;
    }

    void ShowProgress() => Shown = legStart + (legEnd - legStart) * Eased(elapsed / length);

    float Eased(float time) => onInLeg ? Easing.At(inEase, time)
        : tweenMode == TweenMode.Separated ? Easing.At(outEase, time)
        : 1 - Easing.At(inEase, 1 - time);

    /// <summary>When a way has come that far, as a share of its time.</summary>
    float TimeAtEasedFraction(float share)
    {
        float low = 0, high = 1;
        for (int i = 0; i < EaseSearchSteps; i++)
        {
            float middle = (low + high) / 2;
            if (Eased(middle) < share) low = middle;
            else high = middle;
        }
        return (low + high) / 2;
    }
}

/// <summary>Moves scenery between two points beside its place.</summary>
[LooksOnly, ForArchives]
public sealed class PositionMoverTween : PingPongLoop
{
    public Vector3 fromOffset, toOffset = new(0, 0.5f, 0);
    public float positionVariation;
    Vector3 originalPosition;

    protected override void OnCreated() => originalPosition = Transform.Position;

    protected override Vector3 Shown { get => Transform.Position; set => Transform.Position = value; }
    protected override Vector3 Rest => originalPosition;
    protected override float Variation => positionVariation;

    protected override Vector3 EndOf(bool wayIn, float variation)
    {
        var way = toOffset - fromOffset;
        var further = Num.Near(way, default) ? default : Vector3.Normalize(way) * variation;
        return originalPosition + (wayIn ? toOffset : fromOffset) + further;
    }
}

/// <summary>Swings scenery about the point where it hangs.</summary>
[LooksOnly, ForArchives]
public sealed class RotatorTween : PingPongLoop
{
    /// <summary>Degrees to each side.</summary>
    public float rotationAmount = 10, angleVariation = 0.1f;
    float originalRotation, offset;

    protected override void OnCreated() => originalRotation = Transform.Angles.Z;

    protected override Vector3 Shown
    {
        get => new(offset, 0, 0);
        set
        {
            offset = value.X;
            Transform.Angles = Transform.Angles with { Z = originalRotation + offset };
        }
    }

    protected override Vector3 Rest => default;
    protected override float Variation => angleVariation;
    protected override float FirstShare => 0.5f;
    protected override Vector3 EndOf(bool wayIn, float variation) => new((wayIn ? -rotationAmount : rotationAmount) + variation, 0, 0);
}

/// <summary>Lets scenery grow and shrink.</summary>
[LooksOnly, ForArchives]
public sealed class ScalerTween : PingPongLoop
{
    /// <summary>Shares of its own size.</summary>
    public Vector3 fromScale = Vector3.One, toScale = new(1.1f, 1.1f, 1);
    public float scaleVariation;
    Vector3 originalScale;

    protected override void OnCreated() => originalScale = Transform.Scale;

    protected override Vector3 Shown { get => Transform.Scale; set => Transform.Scale = value; }
    protected override Vector3 Rest => originalScale;
    protected override float Variation => scaleVariation;
    protected override Vector3 EndOf(bool wayIn, float variation) =>
        originalScale * ((wayIn ? toScale : fromScale) + new Vector3(variation, variation, 0));
}
