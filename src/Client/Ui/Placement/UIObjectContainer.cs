namespace Everglow.Ui;

/// <summary>Gives other components access to parts of a template.</summary>
[ForArchives]
public sealed class UIObjectContainer : Component
{
    public SceneObject[] children = [];
}
