using System.Numerics;

namespace Everglow.Ui;

/// <summary>Rotates by a number of degrees a second.</summary>
[ForArchives]
public sealed class Rotator : Component
{
    public float speedX, speedY, speedZ = 1;

    protected override void OnUpdate() => Transform.Angles += new Vector3(speedX, speedY, speedZ) * Clock.Delta;
}
