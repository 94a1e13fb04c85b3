using System.Numerics;
using Everglow.Engine.Graphics;

namespace Everglow.Entities;

/// <summary>Keeps the size of a sign on the screen, whatever the scale of its entity, and never mirrors it.</summary>
[ForArchives]
public sealed class SteadySize : Component
{
    /// <summary>The height of one unit, as a share of half the screen's height.</summary>
    public float size = 0.1f;

    protected override void OnUpdate()
    {
        if (Camera.Main is not { } camera) return;
        var above = Transform.Parent?.WorldScale ?? Vector3.One;
        float height = size * camera.Size / NotZero(above.Y);
        Transform.Scale = new(size * camera.Size / NotZero(above.X), height, height);
    }

    static float NotZero(float scale) => MathF.Abs(scale) < 1e-4f ? 1 : scale;
}
