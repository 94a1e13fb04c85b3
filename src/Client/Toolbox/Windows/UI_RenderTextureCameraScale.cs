using System.Numerics;

namespace Everglow.Toolbox;

/// <summary>Makes cameras that draw into textures independent of the UI's scale.</summary>
[LooksOnly, ForArchives]
public sealed class UI_RenderTextureCameraScale : Component
{
    public SceneObject[] children = [];

    protected override void OnStart()
    {
        foreach (var child in children)
        {
            if (!child.IsAlive()) continue;
            child.Transform.SetParent(null);
            child.Transform.Scale = Vector3.One;
        }
    }

    protected override void OnDestroyed()
    {
        foreach (var child in children) child.OrNull()?.Destroy();
    }
}
