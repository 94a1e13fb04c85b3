using System.Numerics;

namespace Everglow.Story;

/// <summary>Moves, turns and scales a part of a cutscene, and shakes it.</summary>
[ForArchives]
public sealed class Dialogger_MovementTransform : Component, IStaged
{
    /// <summary>World units for one unit of a cutscene.</summary>
    public const float Unit = 0.02f;
    const float ShakeRadius = 0.1f, Calming = 5;

    static readonly Curve easeOutIn = Curve.Parse("0,0,2.2622,2.2622 1,1,2.248503,2.248503");

    /// <summary>Whether it is the stage, which moves in place of the camera.</summary>
    public bool isCamera;

    /// <summary>How far the shake of a power of 10 moves it at first.</summary>
    [CodeOnly] public float Swing { get; set; } = 1;

    readonly record struct Pose(Vector3 At, float Scale, float Turn)
    {
        public static readonly Pose Start = new(default, 1, 0);
    }

    Pose from = Pose.Start, to = Pose.Start, now = Pose.Start;
    Vector2 shaken;
    int easetype, shakeKind;
    float duration, elapsedTime, curveStrength, shakeIntensity, shaketime;
    /// <summary>Whether it faces the other way.</summary>
    bool negativeScale;

    public bool IsMoving => easetype != 0 && elapsedTime < duration;

    /// <summary>The line of the camera. Others have lines of their own.</summary>
    public Dialogger_Command Line { get; private set; } = CameraLine.Usual;

    /// <summary>Moves the camera.</summary>
    public void Show(Dialogger_Command line, bool atOnce = false)
    {
        Line = CameraLine.Complete(line);
        StartMove(new(Line.GetPoint(CameraLine.X), 0), Line.GetFloat(CameraLine.Scale), Line.GetFloat(CameraLine.Turn),
            atOnce ? null : Motion.Read(Line.GetString(CameraLine.Motion)), Line.GetFloat(CameraLine.Curve));
    }

    /// <param name="at">Of what has the same order, that with the greater depth stands behind.</param>
    /// <param name="motion">With null it stands there at once, and shakes no more.</param>
    /// <param name="curve">How high it rises on its way.</param>
    public void StartMove(Vector3 at, float scale, float turn, Motion? motion, float curve, bool mirror = false)
    {
        (from, to, elapsedTime, curveStrength, negativeScale) = (now, new(at, scale, turn), 0, curve, mirror);
        (duration, easetype) = (motion?.Seconds ?? 0, motion?.Ease ?? 0);
        // Pages repeat where things stand. Who is there already does not set out again.
        if (from == to && curve == 0) duration = 0;
        if (motion is { ShakeKind: > 0 } shake)
            (shakeIntensity, shaketime, shakeKind) = (shake.ShakePower * ShakeRadius, shake.ShakeTime, shake.ShakeKind);
        else if (motion == null) (shaketime, shaken) = (0, default);
        Apply();
    }

    protected override void OnUpdate()
    {
        if (shaketime > 0) Shake();
        else if (!IsMoving && now == to && shaken == default) return;
        elapsedTime += Clock.Delta;
        Apply();
    }

    void Shake()
    {
        shaketime -= Clock.Delta;
        shakeIntensity -= shakeIntensity * MathF.Min(Clock.Delta * Calming, 1);
        var (sin, cos) = MathF.SinCos(Random.Shared.NextSingle() * MathF.Tau);
        var way = new Vector2(cos, sin) * (MathF.Sqrt(Random.Shared.NextSingle()) * shakeIntensity);
        shaken = shaketime <= 0 ? default : shakeKind switch { 1 => way, 2 => way with { Y = 0 }, 3 => way with { X = 0 }, _ => default };
    }

    void Apply()
    {
        float share = easetype == 0 || duration <= 0 ? 1 : Math.Clamp(elapsedTime / duration, 0, 1), eased = Easinator(share, easetype);
        float within = Math.Clamp(eased, 0, 1);
        now = share == 1 ? to
            : new(Vector3.Lerp(from.At, to.At, within), Num.Lerp(from.Scale, to.Scale, within), Num.Lerp(from.Turn, to.Turn, within));
        float unit = isCamera ? Unit : 1, scale = now.Scale * unit;
        var at = (isCamera ? -now.At * Unit : now.At) + new Vector3(shaken * Swing, 0);
        if (share < 1) at.Y += curveStrength * MathF.Sin(eased * MathF.PI);
        Transform.Position = at;
        Transform.Scale = new(negativeScale ? -scale : scale, scale, 1);
        Transform.Angles = new(0, 0, now.Turn);
    }

    /// <summary>The eased share of a move, by the number of the ease.</summary>
    public static float Easinator(float t, int kind) => kind switch
    {
        1 => 1 - MathF.Sqrt(1 - t * t),
        3 => MathF.Sqrt(1 - (t - 1) * (t - 1)),
        4 => t * t * (3 - 2 * t),
        5 => Engine.Animation.Easing.At(Engine.Animation.Ease.OutBounce, t),
        6 => Engine.Animation.Easing.At(Engine.Animation.Ease.OutElastic, t),
        7 => easeOutIn.At(t),
        _ => t,
    };
}
