using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Input;
using Everglow.World;

namespace Everglow.Fight;

/// <summary>Says what lies in a bag while the mouse is over it, and of something rare at once.</summary>
public sealed class CombatLootHoverInfo : Component
{
    const int Rare = 30;
    const float LineHeight = 1.2f, LineWidth = 9, Margin = 0.4f;

    [Required] public SceneObject outlineObject = null!, tooltipObject = null!;
    [Required] public WorldText label = null!;

    bool isThing, isRare;
    float nameWidth;

    public void Show(InventoryItem item)
    {
        (isThing, label.Text, isRare) = (true, item.Name ?? "", item.Rarity >= Rare);
        nameWidth = label.Measure().X;
        // The colours of rarities are made for pages; over the world they have to be lighter.
        if (isRare) label.Color = Color.Lerp(item.ItemPattern?.GetColorCode() ?? Item.GetItemRarityColor(item), Color.White, 0.35f);
        if (isRare) tooltipObject.Transform.Position += new Vector3(0, LineHeight * NamesHere(), 0);
        tooltipObject.IsActive = isRare;
    }

    /// <summary>How many names stand here already; this one goes above them.</summary>
    int NamesHere() => Transform.Parent?.Children.Count(other => other != Transform
        && other.Object.Get<CombatLootHoverInfo>() is { isRare: true }
        && MathF.Abs(other.Position.X - Transform.Position.X) < LineWidth) ?? 0;

    /// <summary>The lowest place for a text that rises from there and covers no name of what has just been dropped there.</summary>
    public static Vector3 AboveNames(Vector3 place)
    {
        float top = place.Y;
        foreach (var other in Landmarks.Entities.Transform.Children)
            if (other.Object.Get<CombatLootHoverInfo>() is { isThing: true } loot && Num.Near(other.WorldPosition.Y, place.Y))
                top = MathF.Max(top, loot.tooltipObject.Transform.WorldPosition.Y + LineHeight * other.WorldScale.Y);
        return place with { Y = top };
    }

    /// <summary>Called when the bag goes to the player.</summary>
    public void Leave() => (isThing, isRare, tooltipObject.IsActive) = (false, false, false);

    bool IsUnderMouse => !Platform.IsMobile && Object.Get<Collider>() is { } area
        && WorldPointer.TryWorld(InputManager.MousePosition, out var world) && WorldPointer.FindThing(world) == area;

    protected override void OnUpdate()
    {
        bool isOver = IsUnderMouse;
        if (outlineObject.IsActive == isOver) return;
        outlineObject.IsActive = isOver;
        tooltipObject.IsActive = isOver || isRare;
    }

    /// <summary>Keeps the name inside the camera's view, also where the bag slides to its edge.</summary>
    protected override void OnLateUpdate()
    {
        if (!tooltipObject.IsActive || Camera.Main is not { } camera) return;
        var name = tooltipObject.Transform;
        float half = nameWidth / 2 * MathF.Abs(name.WorldScale.X) + Margin, middle = camera.Transform.WorldPosition.X;
        float room = MathF.Max(camera.Size * camera.Aspect - half, 0);
        name.WorldPosition = name.WorldPosition with { X = Math.Clamp(Transform.WorldPosition.X, middle - room, middle + room) };
    }
}
