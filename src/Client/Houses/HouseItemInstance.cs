using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Figures;
using Everglow.World;

namespace Everglow.Houses;

/// <summary>A piece of furniture that stands in the room. What changes it changes its entry in the plan.</summary>
public sealed partial class HouseItemInstance : Component
{
    const float OutlineWidth = 3;
    static readonly Material outlineMaterial = new() { Shader = "Unlit/SpriteOutline" };

    readonly List<SpriteRenderer> looks = [];
    SpriteRenderer sr = null!;
    SortingGroup group = null!;
    ZOffset depth = null!;
    PolygonCollider col = null!;
    Material? originalMaterial;

    [CodeOnly] public PlacedHouseItem data { get; private set; } = null!;
    public Rect GetWorldBounds() => sr.Bounds;

    internal void Init(PlacedHouseItem placed, string? meta)
    {
        data = placed;
        sr = Object.GetBelow<SpriteRenderer>(true) ?? Object.Add<SpriteRenderer>();
        Object.GetAllBelow(looks, true);
        var art = sr.Object;
        group = art.Get<SortingGroup>() ?? art.Add<SortingGroup>();
        depth = art.Get<ZOffset>() ?? art.Add<ZOffset>();
        depth.isHouseItem = true;
        Transform.Position = new(placed.x, placed.y, 0);
        ApplyScale();
        ApplySortingOrder();
        // Only the outline counts.
        if (art.Get<BoxCollider>() is { } box) box.Enabled = false;
        col = art.Get<PolygonCollider>() ?? art.Add<PolygonCollider>();
        (col.IsTrigger, col.Enabled) = (true, false);
        (art.Get<HouseItemInputRelay>() ?? art.Add<HouseItemInputRelay>()).target = this;
        ShowCharacter(meta);
    }

    /// <summary>Furniture in front stands among the people, sorted by its feet. The other layers are behind all of them.</summary>
    void ApplySortingOrder()
    {
        string layer = HouseLayers.IsValid(data.layerName) ? data.layerName! : HouseLayers.Foreground;
        foreach (var look in looks) look.SortingLayer = layer;
        depth.IsStatic = layer != HouseLayers.Foreground;
        (group.SortingLayer, group.Order, depth.extraSortingOrder) = (depth.IsStatic ? layer : "Default", data.zOrder, data.zOrder);
    }

    void ApplyScale()
    {
        var above = Transform.Parent?.WorldScale ?? Vector3.One;
        Transform.Scale = new(data.scaleX / Usable(above.X), data.scaleY / Usable(above.Y), 1);
        static float Usable(float scale) => MathF.Abs(scale) > 0.0001f ? scale : 1;
    }

    /// <summary>Where it stands in the world.</summary>
    internal Vector2 Place
    {
        get => new(Transform.WorldPosition.X, Transform.WorldPosition.Y);
        set
        {
            Transform.WorldPosition = Transform.WorldPosition with { X = value.X, Y = value.Y };
            (data.x, data.y) = (Transform.Position.X, Transform.Position.Y);
        }
    }

    /// <summary>Makes it larger or smaller, while a point of it stays where it is.</summary>
    public void SetScale(float delta, Vector2 anchor)
    {
        var before = new Vector2(data.scaleX, data.scaleY);
        data.scaleX = MathF.CopySign(Grown(before.X, delta), before.X);
        data.scaleY = Grown(before.Y, delta);
        ApplyScale();
        var grown = new Vector2(data.scaleX, data.scaleY) / before;
        if (float.IsFinite(grown.X + grown.Y)) Place = anchor + grown * (Place - anchor);
    }

    static float Grown(float scale, float delta) =>
        Math.Clamp(MathF.Abs(scale) + delta, PlacedHouseItem.SmallestScale, PlacedHouseItem.LargestScale);

    public void FlipHorizontal()
    {
        data.scaleX = -data.scaleX;
        ApplyScale();
    }

    /// <summary>Puts it before or behind others on its layer.</summary>
    public void ChangeZOrder(int delta)
    {
        data.zOrder = Math.Clamp(data.zOrder + delta, 0, PlacedHouseItem.HighestOrder);
        ApplySortingOrder();
    }

    /// <summary>Moves it to another layer, where it stays in the same place of the screen.</summary>
    public void SetLayer(string layer)
    {
        if (!HouseLayers.IsValid(layer) || layer == data.layerName) return;
        data.layerName = layer;
        ReparentToLayer();
        ApplySortingOrder();
    }

    void ReparentToLayer()
    {
        if (Object.GetAbove<MapCell>() is not { } cell) return;
        var place = Place;
        Transform.SetParent(HouseItemManager.ResolveParallaxLayerParent(cell, data.layerName), false);
        Place = place;
        ApplyScale();
    }

    public void Select()
    {
        (originalMaterial, sr.Material) = (sr.Material, outlineMaterial);
        sr.Override("_Outline", OutlineWidth);
    }

    public void Deselect()
    {
        sr.Material = originalMaterial;
        sr.Override("_Outline", 0);
    }

    /// <summary>Lets the pointer find it, by the outline of its picture.</summary>
    public void EnableCollider(bool on)
    {
        col.Enabled = on;
        if (on) ApplyOutline();
    }
}
