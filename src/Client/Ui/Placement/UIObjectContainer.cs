namespace Everglow.Ui;

/// <summary>Holds parts of a template for others to find.</summary>
public sealed class UIObjectContainer : Component
{
    public SceneObject[] children = [];
}
