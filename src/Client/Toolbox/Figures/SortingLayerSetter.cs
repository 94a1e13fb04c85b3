/*
 * Two setters that watch a public number and apply it when it differs from the private copy of the
 * last one applied. The first puts the renderers and sorting groups of its object's tree on a
 * named layer, the second gives an order to the sorting group of its own object. Both apply their
 * number anew when enabled, changed or not.
 */
using Everglow.Engine.Graphics;

namespace Everglow.Toolbox;

/// <summary>Keeps its object and everything below on one of the layers of a cutscene.</summary>
[ForArchives]
public sealed class SortingLayerSetter : Component
{
    public string baseName = "Cutscene-";
    public int Layer = 32;
    public string[] SortingLayerNames = [.. Enumerable.Range(0, 64).Select(i => $"Cutscene-{63 - i}")];
    int _layer_index = 32;

    protected override void OnEnabled() => ChangeSortingLayer(Layer);

    protected override void OnUpdate()
    {
        if (Layer != _layer_index) ChangeSortingLayer(Layer);
    }

    public string GetLayerName() => baseName + Layer.ToString();

    public void ChangeSortingLayer(int index)
    {
        string name = baseName + index.ToString();
        if (!SortingLayerNames.Contains(name))
        {
            // With the default names, 64 is unknown: Layer returns to the last accepted index, so
            // that OnUpdate does not try again in each frame.
            Layer = _layer_index;
            return;
        }
        _layer_index = index;
        var all = new List<Drawable>();
        Object.GetAllBelow(all, true);
        foreach (var it in all)
            if (it is Renderer or SortingGroup) it.SortingLayer = name;
    }
}

/// <summary>Keeps the sorting order of its group.</summary>
[ForArchives]
public sealed class SortingOrderSetter : Component
{
    public int Order;
    int _order;

    protected override void OnEnabled() => ChangeSortingOrder(Order);

    protected override void OnUpdate()
    {
        if (Order != _order) ChangeSortingOrder(Order);
    }

    public void ChangeSortingOrder(int order)
    {
        _order = order;
        if (Object.Get<SortingGroup>() is { } group) group.Order = order;
    }
}
