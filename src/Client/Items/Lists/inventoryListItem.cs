using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>A row of a list of items.</summary>
public sealed class inventoryListItem : Component, IDevHoverInfo
{
    static readonly Color lockGrey = new(0.51f, 0.51f, 0.51f);

    [Required] public TextLabel itemName = null!, Level = null!, LevelLabel = null!;
    [Required] public Image icon = null!, rarity = null!, gemPrefab = null!;
    [Required] public SceneObject iconBG = null!, equipped = null!, equipCheckMark = null!, gm = null!, lockIcon = null!;

    /// <summary>The power of a gem.</summary>
    public TextLabel? Power;

    public Item? item { get; private set; }

    public void setItemData(ItemLine line)
    {
        item = line.Item;
        (itemName.Text, LevelLabel.Text, Level.Text) = (line.Name, line.LevelLabel, line.Level);
        (icon.Sprite, icon.Color) = (line.Icon, line.IsLocked ? lockGrey : Color.White);
        rarity.Color = line.IsLocked ? lockGrey : line.RarityColor;
        bool isGem = item.ItemType == iType.Pattern;
        if (isGem) gemPrefab.Color = line.RarityColor;
        if (Power != null) Power.Text = line.Power;
        Show(gemPrefab.Object, isGem);
        Show(iconBG, !isGem);
        Show(equipped, item.isEquipped());
        Show(equipCheckMark, item.isEquipped());
        Show(gm, item.Coins);
        Show(lockIcon, line.IsLocked);
    }

    string IDevHoverInfo.DevHoverInfo() => item == null ? "" : ItemWords.Numbers(item);

    static void Show(SceneObject part, bool on)
    {
        if (part.IsActive != on) part.IsActive = on;
    }
}
