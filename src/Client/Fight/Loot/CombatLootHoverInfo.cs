using System.Numerics;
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
    const float LineHeight = 1.2f, LineWidth = 9;

    [Required] public SceneObject outlineObject = null!, tooltipObject = null!;
    [Required] public WorldText label = null!;

    bool isRare;

    public void Show(InventoryItem item)
    {
        (label.Text, isRare) = (item.Name ?? "", item.Rarity >= Rare);
        // The colours of rarities are made for pages; over the world they have to be lighter.
        if (isRare) label.Color = Color.Lerp(item.ItemPattern?.GetColorCode() ?? Item.GetItemRarityColor(item), Color.White, 0.35f);
        if (isRare) tooltipObject.Transform.Position += new Vector3(0, LineHeight * NamesHere(), 0);
        tooltipObject.IsActive = isRare;
    }

    /// <summary>How many names stand here already; this one goes above them.</summary>
    int NamesHere() => Transform.Parent?.Children.Count(other => other != Transform && other.Object.Get<CombatLootHoverInfo>() is { isRare: true }
        && MathF.Abs(other.Position.X - Transform.Position.X) < LineWidth) ?? 0;

    /// <summary>Called when the bag goes to the player.</summary>
    public void Leave() => (isRare, tooltipObject.IsActive) = (false, false);

    bool IsUnderMouse => !Platform.IsMobile && Object.Get<Collider>() is { } area
        && WorldPointer.TryWorld(InputManager.MousePosition, out var world) && WorldPointer.FindThing(world) == area;

    protected override void OnUpdate()
    {
        bool isOver = IsUnderMouse;
        if (outlineObject.IsActive == isOver) return;
        outlineObject.IsActive = isOver;
        tooltipObject.IsActive = isOver || isRare;
    }
}
