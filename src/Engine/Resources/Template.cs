using Everglow.Engine.Scene;

namespace Everglow.Engine.Resources;

/// <summary>A tree of objects read from a file, ready to be copied into the scene.</summary>
public sealed class Template(string name)
{
    public string Name { get; } = name;
    public SceneObject Instantiate(Transform? parent = null, bool keepWorld = false, bool active = true) => new(Name + "(Clone)", parent) { IsActive = active };
}
