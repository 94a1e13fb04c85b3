using System.Numerics;
using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>Keeps an element's size and position on the screen at any UI scale.</summary>
[ForArchives]
public sealed class CanvasScaleCompensator : Component
{
    public float baselineReferenceHeight = 1875;
    public bool compensatePosition = true;
    public CanvasScaler? scaler;

    UiRect? canvasRect;
    Vector3 baseScale = Vector3.One, basePosition;
    (float Height, float Scale, Vector2 Offset)? last;
    float unresolvedSince;
    bool warnedUnresolved;

    protected override void OnCreated()
    {
        (baseScale, basePosition) = (Transform.Scale, Transform.Position);
        Resolve();
    }

    bool Resolve()
    {
        canvasRect = (Transform as UiRect)?.RootCanvas?.Rect;
        scaler = scaler.OrNull() ?? canvasRect?.Object.Get<CanvasScaler>();
        return canvasRect != null && scaler != null;
    }

    protected override void OnLateUpdate()
    {
        if (!scaler.IsAlive() || !canvasRect.IsAlive())
            if (!Resolve())
            {
                WarnOnce();
                return;
            }
        if (baselineReferenceHeight <= 0) return;
        float factor = canvasRect!.RootCanvas!.Scale;
        var offset = compensatePosition && Transform.Parent is { } parent
            ? canvasRect.ToLocal(parent.ToWorld(default)) - canvasRect.Area.Center : default;
        var now = (scaler!.Reference.Y, factor, offset);
        if (last == now) return;
        last = now;
        Fit(factor, offset);
    }

    void Fit(float factor, Vector2 offset)
    {
        var pixels = canvasRect!.Size * factor;
        if (factor <= 0 || pixels.X <= 0 || pixels.Y <= 0 || scaler!.Reference.X <= 0) return;
        float k = MathF.Min(pixels.X / scaler.Reference.X, pixels.Y / baselineReferenceHeight) / factor;
        Transform.Scale = baseScale * k;
        if (compensatePosition)
            Transform.Position = new(k * (offset.X + basePosition.X) - offset.X, k * (offset.Y + basePosition.Y) - offset.Y,
                basePosition.Z);
    }

    void WarnOnce()
    {
        if (unresolvedSince == 0) unresolvedSince = Clock.Unscaled;
        if (warnedUnresolved || Clock.Unscaled - unresolvedSince <= 1) return;
        warnedUnresolved = true;
        Log.Warning($"CanvasScaleCompensator on {Object.Name}: no CanvasScaler found, scale and position left alone.");
    }
}
