using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Items;

namespace Everglow.Hud;

/// <summary>An item that the monster of the <see cref="UIEnemyPanel"/> can drop.</summary>
public sealed class UIEnemyDropSlot : Component
{
    [Required] public TextLabel itemName = null!, dropChance = null!, rarity = null!;
    [Required] public Image icon = null!, mark = null!, rarityColor = null!;

    public void Set(MonDropItem drop)
    {
        var item = drop.ItemData!;
        (itemName.Text, rarity.Text) = (item.Name + drop.QuantityText, item.RarityText());
        dropChance.Object.IsActive = ResponseGetMonDrops.CanSeeDropRates;
        dropChance.Text = drop.RateText + " Drop";
        icon.Sprite = ItemLine.IconOf(item);
        mark.Color = rarityColor.Color = Item.GetItemRarityColor(item);
    }
}
