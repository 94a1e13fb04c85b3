using System.Numerics;
using Everglow.Engine.Core;

namespace Everglow.Engine.Graphics;

/// <summary>One live particle; can be read and changed.</summary>
public struct Particle
{
    /// <summary>In world coordinates or relative to the system; see <see cref="ParticleSystem.InWorld"/>.</summary>
    public Vector2 Position;
    public Vector2 Velocity;
    public Color Color;
    public float Size;
    /// <summary>In degrees.</summary>
    public float Turn;
    /// <summary>In degrees per second.</summary>
    public float Spin;
    /// <summary>Seconds since it was emitted.</summary>
    public float Age;
    public float Lifetime;
}
