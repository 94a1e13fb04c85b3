using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.World;

/// <summary>Lets particles fall to a floor and bounce there.</summary>
public abstract class BouncingParticles : Component
{
    const float Resting = 0.5f;

    public ParticleSystem? particle;
    public float gravity = -9.81f, bounciness = 0.6f;

    protected override void OnCreated() => particle ??= Object.Get<ParticleSystem>();

    /// <param name="floor">In the coordinates of the particles.</param>
    protected void Bounce(float floor)
    {
        if (!particle.IsAlive()) return;
        float fall = gravity * Clock.Delta;
        foreach (ref var it in particle.Particles)
        {
            it.Velocity.Y += fall;
            if (it.Position.Y > floor || it.Velocity.Y >= 0) continue;
            it.Position.Y = floor;
            it.Velocity.Y = it.Velocity.Y > -Resting ? 0 : -it.Velocity.Y * bounciness;
        }
    }
}

/// <summary>Lets particles bounce at a set height.</summary>
[LooksOnly, ForArchives]
public sealed class ParticleBounce : BouncingParticles
{
    public float floorY;

    protected override void OnUpdate() => Bounce(floorY);
}

/// <summary>Lets particles bounce at the lower edge of the screen.</summary>
[LooksOnly, ForArchives]
public sealed class ParticleBounceScreenFloor : BouncingParticles
{
    public float floorOffset;
    float? floorY;

    protected override void OnEnabled()
    {
        floorY = null;
        if (!particle.IsAlive() || LowerEdge() is not { } edge) return;
        var carrier = particle.Transform;
        floorY = floorOffset + (particle.InWorld ? edge : carrier.ToLocal(new Vector2(carrier.WorldPosition.X, edge)).Y);
    }

    float? LowerEdge()
    {
        if (Object.GetAbove<Canvas>() is not { Root.Mode: CanvasMode.Overlay } canvas)
            return Camera.Main is { } camera ? camera.Transform.WorldPosition.Y - camera.Size : null;
        Span<Vector3> corners = stackalloc Vector3[4];
        canvas.Rect.Corners(corners);
        return corners[0].Y;
    }

    protected override void OnUpdate()
    {
        if (floorY is { } floor) Bounce(floor);
    }
}
