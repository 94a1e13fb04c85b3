using System.Numerics;

namespace Everglow.Story;

/// <summary>Moves, turns and scales a part of a cutscene, and shakes it.</summary>
public sealed partial class Dialogger_MovementTransform : Component
{
    /// <summary>World units for one unit of a cutscene.</summary>
    public const float Unit = 0.02f;
    const float ShakeRadius = 0.1f, Calming = 5;

    static readonly Curve easeOutIn = Curve.Parse("0,0,2.2622,2.2622 1,1,2.248503,2.248503");

    /// <summary>Whether it is the stage, which moves in place of the camera.</summary>
    public bool isCamera;

    readonly record struct Pose(Vector2 At, float Scale, float Turn)
    {
        public static readonly Pose Start = new(default, 1, 0);
    }

    Pose from = Pose.Start, to = Pose.Start, now = Pose.Start;
    Vector2 shaken;
    int ease, shakeKind;
    float duration, elapsed, arc, shakePower, shakeTime;
    bool isMirrored;

    public bool IsMoving => ease != 0 && elapsed < duration;

    /// <param name="motion">Duration and ease, and then power, duration and kind of a shake.</param>
    /// <param name="arc">How high it rises on its way.</param>
    public void Move(Vector2 at, float scale, float turn, string motion, float arc, bool? mirror = null)
    {
        string[] parts = motion.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        (from, to, elapsed, this.arc, isMirrored) = (now, new(at, scale, turn), 0, arc, mirror ?? isMirrored);
        (duration, ease) = (Number(parts, 0), (int)Number(parts, 1));
        if (Number(parts, 4) > 0) (shakePower, shakeTime, shakeKind) = (Number(parts, 2) * ShakeRadius, Number(parts, 3), (int)Number(parts, 4));
        Apply();
    }

    static float Number(string[] parts, int at) => at < parts.Length && float.TryParse(parts[at], out float value) ? value : 0;

    /// <summary>Moves the camera, by the long or the short form of its command.</summary>
    internal void MoveCamera(Dialogger_Command line)
    {
        if (line.Params.Count > 5) Move(line.GetPoint(1), line.GetFloat(0), line.GetFloat(4), line.GetString(5), line.GetFloat(6));
        else Move(line.GetPoint(0), line.GetFloat(3), 0, line.GetString(4), 0);
    }

    protected override void OnUpdate()
    {
        if (shakeTime > 0) Shake();
        else if (!IsMoving && now == to && shaken == default) return;
        elapsed += Clock.Delta;
        Apply();
    }

    void Shake()
    {
        shakeTime -= Clock.Delta;
        shakePower -= shakePower * MathF.Min(Clock.Delta * Calming, 1);
        var (sin, cos) = MathF.SinCos(Random.Shared.NextSingle() * MathF.Tau);
        var way = new Vector2(cos, sin) * (MathF.Sqrt(Random.Shared.NextSingle()) * shakePower);
        shaken = shakeTime <= 0 ? default : shakeKind switch { 1 => way, 2 => way with { Y = 0 }, 3 => way with { X = 0 }, _ => default };
    }

    void Apply()
    {
        float share = ease == 0 || duration <= 0 ? 1 : Math.Clamp(elapsed / duration, 0, 1), eased = Easinator(share, ease);
        float within = Math.Clamp(eased, 0, 1);
        now = new(Vector2.Lerp(from.At, to.At, within), Num.Lerp(from.Scale, to.Scale, within), Num.Lerp(from.Turn, to.Turn, within));
        var at = now.At;
        if (share < 1) at.Y += arc * MathF.Sin(eased * MathF.PI);
        float unit = isCamera ? Unit : 1, scale = now.Scale * unit;
        at = (isCamera ? -at * Unit : at) + shaken * (isCamera ? 1 : 1 / Unit);
        (Transform.Position, Transform.Scale, Transform.Angles) = (new(at, 0), new(isMirrored ? -scale : scale, scale, 1), new(0, 0, now.Turn));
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
