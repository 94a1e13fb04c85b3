using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.World;

namespace Everglow.Fight;

/// <summary>A mark of any size that only warns.</summary>
public sealed class PlaceholderTile : Component
{
    SceneObject? art;
    Vector2 unitSize = Vector2.One;
    bool anchorLeft;

    /// <param name="anchorLeft">Whether its left edge is at its position, instead of its centre.</param>
    public static PlaceholderTile? Spawn(string templateName, float width, float height, bool anchorLeft, float fillSeconds)
    {
        var root = new SceneObject("PlaceholderTile", Game.getEntityContainer().Transform);
        var tile = root.Add<PlaceholderTile>();
        tile.anchorLeft = anchorLeft;
        var art = tile.art = Templates.Make("Prefab/Tile Prefabs/" + templateName, root.Transform);
        var fill = art?.GetBelow<SingleTileCollider>();
        if (art == null || fill?.InnerGO?.Get<SpriteRenderer>()?.Sprite is not { } picture)
        {
            root.Destroy();
            return null;
        }
        tile.unitSize = picture.Size;
        fill.StartFill(fillSeconds, TileFillType.Rectangle);
        var colliders = new List<Collider>();
        art.GetAllBelow(colliders);
        foreach (var collider in colliders) collider.Enabled = false;
        tile.Resize(width, height);
        return tile;
    }

    public void Resize(float width, float height)
    {
        if (art == null) return;
        art.Transform.Scale = new(width / unitSize.X, height / unitSize.Y, 1);
        art.Transform.Position = new(anchorLeft ? width / 2 : 0, 0, 0);
    }
}
