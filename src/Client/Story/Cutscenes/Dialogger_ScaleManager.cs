using System.Numerics;

namespace Everglow.Story;

/// <summary>Lets its object grow and shrink smoothly.</summary>
[ForArchives]
public sealed class Dialogger_ScaleManager : Component
{
    const float Swiftness = 20;

    /// <summary>The scale that it comes to.</summary>
    public float scale = 1;

    /// <summary>Begins anew from a scale.</summary>
    public void BeginAt(float now) => Transform.Scale = new(now, now, 1);

    protected override void OnUpdate() =>
        Transform.Scale = Vector3.Lerp(Transform.Scale, new(scale, scale, 1), MathF.Min(Clock.Delta * Swiftness, 1));
}
