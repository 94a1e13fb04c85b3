using Everglow.Figures;

namespace Everglow.World;

/// <summary>Changes how fast particles spin, or at which angle they are emitted.</summary>
[ForArchives]
public sealed class ParticleRotator : ParticleRamp
{
    public enum RotationProperty { Spin, StartRotation }

    public RotationProperty property;
    public Curve rotationCurve = Curve.Linear;
    /// <summary>Degrees, or degrees a second.</summary>
    public float startRotation, endRotation = 180;

    protected override void Apply(float share)
    {
        if (particleSystem == null) return;
        var value = new System.Numerics.Vector2(startRotation + (endRotation - startRotation) * rotationCurve.At(share));
        if (property == RotationProperty.StartRotation)
        {
            particleSystem.Turn = value;
            return;
        }
        particleSystem.Spin = value;
        foreach (ref var it in particleSystem.Particles) it.Spin = value.X;
    }
}
