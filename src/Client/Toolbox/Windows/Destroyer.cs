namespace Everglow.Toolbox;

/// <summary>Takes other objects along when it is destroyed.</summary>
public sealed class Destroyer : Component
{
    public List<SceneObject?> Destructables = [];

    protected override void OnDestroyed()
    {
        foreach (var it in Destructables) it.OrNull()?.Destroy();
        Destructables.Clear();
    }
}
