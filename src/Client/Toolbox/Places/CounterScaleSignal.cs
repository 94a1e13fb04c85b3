namespace Everglow.Toolbox;

/// <summary>Keeps writing readable when what carries it is mirrored.</summary>
public sealed class CounterScaleSignal : Component
{
    protected override void OnLateUpdate()
    {
        if (Transform.Parent is { } carrier) Transform.Scale = Transform.Scale with { X = MathF.CopySign(Transform.Scale.X, carrier.WorldScale.X) };
    }
}
