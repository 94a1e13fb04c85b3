namespace Everglow.World;

/// <summary>Keeps facing the same way when what carries it is mirrored.</summary>
[LooksOnly, ForArchives]
public sealed class AlwaysFaceThisDirection : Component
{
    /// <summary>What may be mirrored; without one it is the object itself.</summary>
    public SceneObject? parentGameObject;
    public bool AlwaysFaceThisWay = true;

    protected override void OnUpdate()
    {
        if (!AlwaysFaceThisWay) return;
        var carrier = (parentGameObject.OrNull() ?? Object).Transform;
        Transform.Scale = Transform.Scale with { X = MathF.CopySign(Transform.Scale.X, carrier.Scale.X) };
    }
}
