using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;

namespace Everglow.Toolbox;

/// <summary>Moves into the safe area of the screen, once, when it is first shown.</summary>
[ForArchives]
public sealed class SafeAreaGO : Component
{
    /// <summary>Pixels to keep free at the edges.</summary>
    public int ScreenBorder = 24;

    bool isDone;

    protected override void OnUpdate()
    {
        if (isDone || Object.GetBelow<Renderer>() is not { IsVisible: true } || Camera.Main is not { } camera) return;
        isDone = true;
        var free = Screen.SafeArea;
        var (low, high) = (camera.ScreenToWorld(new(free.Min + new Vector2(ScreenBorder), 0)),
            camera.ScreenToWorld(new(free.Max - new Vector2(ScreenBorder), 0)));
        var at = Transform.WorldPosition;
        Transform.WorldPosition = new(Math.Clamp(at.X, low.X, MathF.Max(low.X, high.X)),
            Math.Clamp(at.Y, low.Y, MathF.Max(low.Y, high.Y)), at.Z);
    }
}
