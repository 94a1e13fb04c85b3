using System.Numerics;
using Everglow.Engine.Platform;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Ui;

/// <summary>Moves a layer of a picture slightly against the pointer, so that near layers move more than far ones.</summary>
[LooksOnly, ForArchives]
public sealed class PointerDrift : Component
{
    const float Pace = 2.5f;
    /// <summary>-1 with the pointer at the left edge, 1 at the right one; shared, so that the next picture starts from it.</summary>
    static float look;
    static int lookedAt;

    /// <summary>How far the layer moves when the pointer is at the edge.</summary>
    public float Reach;

    protected override void OnUpdate()
    {
        if (lookedAt != Clock.Frame)
        {
            lookedAt = Clock.Frame;
            float to = Math.Clamp(InputManager.PointerPosition.X / Screen.Width * 2 - 1, -1, 1);
            look += (to - look) * MathF.Min(1, Clock.UnscaledDelta * Pace);
        }
        var rect = (UiRect)Transform;
        var place = rect.Place with { X = -look * Reach };
        if (Vector2.DistanceSquared(place, rect.Place) > 0.01f) rect.Place = place;
    }
}
