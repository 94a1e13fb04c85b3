using System.Numerics;

namespace Everglow.World;

/// <summary>Sways a little, like a boat at rest.</summary>
[ForArchives]
public sealed class CameraSway : Component
{
    public float swayAmount = 0.1f, swaySpeed = 0.1f;

    Vector3 initialPosition;

    protected override void OnStart() => initialPosition = Transform.WorldPosition;

    protected override void OnUpdate()
    {
        float way = Clock.Now * swaySpeed;
        Transform.WorldPosition = initialPosition
            + swayAmount * new Vector3(2 * Noise.At(way, 0) - 1, 2 * Noise.At(0, way) - 1, initialPosition.Z);
    }
}
