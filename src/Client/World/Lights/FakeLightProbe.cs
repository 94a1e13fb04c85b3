using System.Numerics;

namespace Everglow.World;

/// <summary>A soft, elliptical light that falls on everything in a room, people included. It belongs on things that stand still.</summary>
[LooksOnly, ForArchives]
public sealed class FakeLightProbe : Component
{
    /// <summary>Additive lights brighten, also what is dark. The others tint or darken.</summary>
    public enum BlendMode { Additive, Multiply }

    public Color color = Color.White;
    public float intensity = 1;
    public BlendMode blendMode;
    /// <summary>Where in the ellipse the light is strongest, from 0 0 in the upper left to 1 1 in the lower right.</summary>
    [FormerName("center")] public Vector2 falloffOrigin = new(0.5f);
    /// <summary>Half its width and height, in units of the world.</summary>
    public Vector2 radius = new(5);
    /// <summary>0 is equally bright up to the edge; the higher, the more the light gathers at its origin.</summary>
    public float falloff = 2;
    /// <summary>In degrees, beside the rotation of its object.</summary>
    public float rotation;

    protected override void OnEnabled() => FakeLightProbesManager.Instance?.Add(this);

    protected override void OnDisabled() => FakeLightProbesManager.Instance?.Remove(this);
}
