using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Items;

/// <summary>Tells above a list how much loot waits, and moves the list down for it.</summary>
public sealed class LootBanner : Component
{
    const float Height = 77;

    [Required] public SceneObject lootAvailable = null!;
    [Required] public TextLabel lootAvailableCount = null!;
    [Required] public Transform list = null!;

    protected override void OnEnabled()
    {
        Hear(Loot.Bag.LootUpdated, CheckLootAvailable);
        CheckLootAvailable();
    }

    void CheckLootAvailable()
    {
        int count = Loot.Bag.getLootCount();
        lootAvailable.IsActive = count > 0;
        lootAvailableCount.Text = count == 1 ? "1 Item" : $"{count} Items";
        ((UiRect)list).OffsetMax = new(0, count > 0 ? -Height : 0);
    }
}
