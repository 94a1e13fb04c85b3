namespace Everglow.World;

/// <summary>Keeps a text readable when its parent is mirrored.</summary>
[ForArchives]
public sealed class CounterScaleSignal : Component
{
    protected override void OnLateUpdate()
    {
        if (Transform.Parent is { } carrier)
            Transform.Scale = Transform.Scale with { X = MathF.CopySign(Transform.Scale.X, carrier.WorldScale.X) };
    }
}
