using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Items;

namespace Everglow.Hud;

/// <summary>Something that a player wears. Without it the line is hidden.</summary>
public sealed class WornLine : Component
{
    [Required] public TextLabel text = null!, level = null!;
    [Required] public Image icon = null!, rarity = null!;

    public void Show(Item? item)
    {
        Object.IsActive = item != null;
        if (item == null) return;
        (text.Text, level.Text) = (item.Name ?? "", $"Level {item.EffectiveLevel}");
        (icon.Sprite, rarity.Color) = (ItemLine.IconOf(item), Item.GetItemRarityColor(item));
    }
}
