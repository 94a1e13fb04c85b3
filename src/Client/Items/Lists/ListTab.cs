using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;
using Everglow.Entities;

namespace Everglow.Items;

/// <summary>A tab of a list of items, which also has the sign of its kind.</summary>
public sealed class ListTab : Component
{
    const string Signs = "UI/SpriteAssets/UIAssets/";

    static readonly Dictionary<TabType, string> Icons = new()
    {
        [TabType.All] = Signs + "Icon-Tab-All", [TabType.Weapon] = Signs + "Icon-Tab-Weapon", [TabType.Armor] = Signs + "Icon-Tab-Armor",
        [TabType.Helm] = Signs + "Icon-Tab-Helm", [TabType.Cape] = Signs + "Icon-Tab-Cape", [TabType.Pet] = Signs + "Icon-Tab-Pet",
        [TabType.Amulet] = Signs + "Icon-Tab-All", [TabType.Misc] = Signs + "Icon-Tab-Misc",
        [TabType.Enhancement] = Signs + "Icon-Tab-Enhancement", [TabType.Buy] = Signs + "Icon-Tab-Enhancement",
        [TabType.Sell] = Signs + "Icon-Tab-Enhancement", [TabType.Class] = Signs + "Icon-Tab-Class",
        [TabType.House] = Signs + "HouseInventoryTabIcons#HouseInventoryTabIcons_2",
        [TabType.FloorItem] = Signs + "HouseInventoryTabIcons#HouseInventoryTabIcons_1",
        [TabType.WallItem] = Signs + "HouseInventoryTabIcons#HouseInventoryTabIcons_0",
        [TabType.Gems] = "UI/Inventory/Gem1", [TabType.Spellstone] = "UI/SpriteAssets/ClassSkillIcons/SpellStone/SpellStone1",
    };

    public TabType Type;

    public Button Button => field ??= Object.Get<Button>()!;
    public void ShowSelected(bool isSelected) => Object.Get<StateMachine>()?.Change(isSelected ? "Selected" : "Deselected");

    /// <summary>The sign of a kind of items, for those without a picture of their own.</summary>
    public static Sprite? LoadIcon(TabType type) =>
        Library.Load<Sprite>(Icons.GetValueOrDefault(type, Icons[TabType.All])) ?? Library.Load<Sprite>(Icons[TabType.All]);
}
