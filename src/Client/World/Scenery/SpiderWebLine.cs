/*
 * Lays a sprite over the gap between two objects by turning, moving and sizing it in each late
 * update. OnLateUpdate checks the setup and either warns or passes the sprite's pivot and both
 * ends to Stretch. The ends may move freely, but must not be this object or below it.
 */
using System.Numerics;
using Everglow.Engine.Graphics;

namespace Everglow.World;

/// <summary>Stretches the sprite beside it from one point to another, like a thread.</summary>
[RunOrder(100), LooksOnly, ForArchives]
public sealed class SpiderWebLine : Component
{
    const float Epsilon = 0.0001f;

    /// <summary>Where the lower and the upper edge of the sprite are.</summary>
    public SceneObject? startPoint, endPoint;

    SpriteRenderer? _renderer;
    string? lastWarning;

    protected override void OnEnabled() => _renderer = Object.Get<SpriteRenderer>();

    protected override void OnLateUpdate()
    {
        if (!startPoint.IsAlive() || !endPoint.IsAlive()) return;
        if (startPoint.GetAbove<SpiderWebLine>() == this || endPoint.GetAbove<SpiderWebLine>() == this)
            Warn("Start Point and End Point can't be this object or one of its children, "
                + "since it moves itself onto the gap and would drag them along. Put SpiderWebLine on a separate object.");
        else if (_renderer.OrNull()?.Sprite is not { } sprite)
            Warn("The sprite renderer of this object has no sprite. "
                + "SpiderWebLine sizes that renderer, so it belongs on the object that draws the thread.");
        else
        {
            // Forgets the last warning once the setup works, so that the same mistake is logged
            // again if it returns.
            lastWarning = null;
            Stretch(_renderer!, sprite.Pivot, startPoint.Transform.WorldPosition.AsVector2(), endPoint.Transform.WorldPosition.AsVector2());
        }
    }

    void Stretch(SpriteRenderer thread, Vector2 pivot, Vector2 start, Vector2 end)
    {
        float tall = MathF.Abs(Transform.WorldScale.Y), length = Vector2.Distance(start, end);
        if (tall < Epsilon) return;
        // Points the sprite's upward axis from start to end: an end straight to the right gives
        // Atan2(-1, 0), which is -90 degrees. When the points coincide there is no direction, and
        // the previous turn stays.
        if (length > Epsilon) Transform.WorldTurn = MathF.Atan2(start.X - end.X, end.Y - start.Y) * Num.Degrees;
        var (sin, cos) = MathF.SinCos(Transform.WorldTurn * Num.Radians);
        float aside = Transform.WorldScale.X * thread.Size.X * (pivot.X - 0.5f);
        // Places the pivot, not the middle: pivot.Y of the way along the thread, then sideways so
        // that the thread's centre line meets both points. A centred pivot on a length of 4 moves
        // 2 along and none aside.
        var at = start + new Vector2(-sin, cos) * (length * pivot.Y) + new Vector2(cos, sin) * aside;
        Transform.WorldPosition = new(at, Transform.WorldPosition.Z);
        // The scale multiplies Size, so it is divided out: a length of 4 at scale 2 needs a height
        // of 2.
        thread.Size = new(thread.Size.X, length / tall);
    }

    void Warn(string message)
    {
        if (message == lastWarning) return;
        lastWarning = message;
        Log.Warning($"[SpiderWebLine] {Object.Name}: {message}");
    }
}
