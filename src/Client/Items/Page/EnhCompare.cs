using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>Compares the gem of a find with that of the player's own copy.</summary>
[Window("UI/EnhancementCompare")]
public sealed class EnhCompare : UIWindow
{
    static readonly string[] names = ["Strength", "Endurance", "Dexterity", "Intelligence", "Wisdom", "Luck"];

    [Required] public TextLabel ItemName = null!;
    /// <summary>The six stats of the player's own copy, and of the find.</summary>
    [Required] public TextLabel[] ItemStats = [], LootStats = [];

    public static void Show(InventoryItem enhLoot) => GameWindows.Open<EnhCompare>()?.Init(enhLoot);

    public void Init(InventoryItem enhLoot)
    {
        ItemName.Text = enhLoot.Name ?? "";
        int[] owned = Stats(Entity.myPlayerData.playerInventory[enhLoot.ID]), found = Stats(enhLoot);
        for (int i = 0; i < names.Length; i++)
        {
            ItemStats[i].Text = $"{names[i]}: {owned[i]}";
            LootStats[i].Text = $"{names[i]}: {found[i]}({found[i] - owned[i]:+0;-0;+0})";
        }
    }

    static int[] Stats(Item? item) => item?.ItemPattern is { } gem ? gem.Stats : new int[names.Length];
}
