/*
 * Moves values over time through the delegates it is given. Begin stores the start and has to run
 * before Apply, which turns a share of the way into a value for set. The plain tweens do not clamp
 * that share, so one above 1 overshoots the target, while punch and shake settle on their resting
 * value from 1 on.
 */
using System.Numerics;
using Everglow.Engine.Core;

namespace Everglow.Engine.Animation;

sealed class Pause(float time) : Tween(time);

sealed class FloatTween(Func<float> get, Action<float> set, float to, float time) : Tween(time)
{
    float from;
    private protected override void Begin() => from = get();
    private protected override void Apply(float share) => set(from + (to - from) * share);
}

sealed class VectorTween(Func<Vector3> get, Action<Vector3> set, Vector3 to, float time) : Tween(time)
{
    Vector3 from;
    private protected override void Begin() => from = get();
    private protected override void Apply(float share) => set(from + (to - from) * share);
}

sealed class ColorTween(Func<Color> get, Action<Color> set, Color to, float time) : Tween(time)
{
    Vector4 from;
    private protected override void Begin() => from = get().ToVector();
    private protected override void Apply(float share)
    {
        var now = from + (to.ToVector() - from) * share;
        set(new(now.X, now.Y, now.Z, now.W));
    }
}

/// <summary>Oscillates around the start value with decreasing strength.</summary>
sealed class PunchTween(Func<Vector3> get, Action<Vector3> set, Vector3 by, float time, int vibrato, float elasticity) : Tween(time)
{
    Vector3 from;
    private protected override void Begin() => from = get();
    private protected override void Apply(float share)
    {
        if (share >= 1)
        {
            set(from);
            return;
        }
        // Each half swing takes 1 / vibrato of the time: with 4, the value is back at the start at
        // shares 0.25, 0.5 and 0.75.
        float swing = MathF.Sin(share * Math.Max(vibrato, 1) * MathF.PI);
        // Elasticity scales only the swings against the given direction; 0 suppresses them.
        float size = (1 - share) * (swing < 0 ? elasticity : 1);
        set(from + by * (swing * size));
    }
}

/// <summary>Moves from one random offset to the next.</summary>
sealed class ShakeTween(Action<Vector3> set, Vector3 strength, float time, int vibrato, float randomness, bool fadeOut,
    bool even) : Tween(time)
{
    readonly int moves = Math.Max(vibrato, 0) + 1;   // the last one returns to the start
    Vector3 from, to;
    float angle;
    int move;

    private protected override void Begin()
    {
        (from, to, move) = (default, default, -1);
        angle = Random.Shared.NextSingle() * 360;
    }

    private protected override void Apply(float share)
    {
        if (share >= 1)
        {
            set(default);
            return;
        }
        float at = share * moves;
        // Catches up on moves that a long frame skipped, so that each still begins where the
        // former ended. The argument is the share at which the new move ends: of 4 moves, the last
        // gets (2 + 2) / 4 = 1 and returns to zero.
        for (int now = (int)at; move < now; move++) Turn((move + 2f) / moves);
        float part = at - MathF.Floor(at);
        set(Vector3.Lerp(from, to, part * part * (3 - 2 * part)));
    }

    void Turn(float share)
    {
        // In degrees around a half turn: with a randomness of 90, even shaking alternates between
        // 225 and 135.
        float off = even ? randomness / 2 * ((move & 1) * 2 - 1) : (Random.Shared.NextSingle() * 2 - 1) * randomness;
        angle += 180 + off;
        var (sin, cos) = MathF.SinCos(angle * Num.Radians);
        from = to;
        to = share >= 1 ? default
            : new Vector3(cos, sin, even ? sin : Random.Shared.NextSingle() * 2 - 1) * strength * (fadeOut ? 1 - share : 1);
    }
}
