using System.Numerics;
using Everglow.Engine.Core;

namespace Everglow.Engine.Graphics;

/// <summary>One live particle, to read and to change.</summary>
public struct Particle
{
    /// <summary>In the world, or from the system's origin; see <see cref="ParticleSystem.InWorld"/>.</summary>
    public Vector2 Position;
    public Vector2 Velocity;
    public Color Color;
    public float Size;
    /// <summary>In degrees.</summary>
    public float Turn;
    /// <summary>In degrees a second.</summary>
    public float Spin;
    /// <summary>Seconds since its birth.</summary>
    public float Age;
    public float Lifetime;
}
