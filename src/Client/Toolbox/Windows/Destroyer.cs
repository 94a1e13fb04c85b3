namespace Everglow.Toolbox;

/// <summary>Destroys other objects together with its own.</summary>
[ForArchives]
public sealed class Destroyer : Component
{
    public List<SceneObject?> Destructables = [];

    protected override void OnDestroyed()
    {
        foreach (var it in Destructables) it.OrNull()?.Destroy();
        Destructables.Clear();
    }
}
