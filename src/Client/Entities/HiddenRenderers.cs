using Everglow.Engine.Graphics;

namespace Everglow.Entities;

/// <summary>Renderers that were hidden together, until they are shown again.</summary>
public sealed class HiddenRenderers
{
    readonly List<Renderer> hidden = [];

    public bool Any => hidden.Count > 0;

    /// <summary>Hides all renderers of an object and its children.</summary>
    public void Hide(SceneObject root)
    {
        var all = new List<Renderer>();
        root.GetAllBelow(all, true);
        foreach (var renderer in all)
        {
            if (!renderer.Enabled) continue;
            renderer.Enabled = false;
            hidden.Add(renderer);
        }
    }

    public void Show()
    {
        foreach (var renderer in hidden)
            if (renderer.IsAlive()) renderer.Enabled = true;
        hidden.Clear();
    }

    /// <summary>The renderers no longer exist.</summary>
    public void Forget() => hidden.Clear();
}
