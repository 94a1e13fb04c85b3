/*
 * Keeps the button, its light and its alert in step with the loot bag by recounting on enabling
 * and on each LootUpdated, while Loot.Opened and the bindable method both lead to the mini menu's
 * OpenInventoryLoot.
 */
using Everglow.Engine.Animation;
using Everglow.Engine.Ui;
using Everglow.Items;

namespace Everglow.Hud;

/// <summary>The button that shows while something waits in the loot bag, in the color of the rarest item.</summary>
public sealed class UILootButtonManager : Component
{
    [Required] public SceneObject lootButton = null!;
    [Required] public Image lootLight = null!;
    public Animator? anim;

    int shown;

    protected override void OnEnabled()
    {
        Hear(Loot.Bag.LootUpdated, CheckLootContents);
        Hear(Loot.Opened, ShowLootFromButton);
        CheckLootContents();
    }

    public void CheckLootContents()
    {
        int waiting = Loot.Bag.getLootCount();
        if (lootButton.IsActive != waiting > 0) lootButton.IsActive = waiting > 0;
        lootLight.Color = Loot.Bag.getHighestRarity();
        // Only a rise alerts: from 2 to 3 it does, from 3 to 1 it does not. The count is stored
        // after a fall too, so that the next item alerts again.
        if (waiting > shown) anim?.Trigger("Alerted");
        shown = waiting;
    }

    [Bindable] public void ShowLootFromButton() => UIMiniMenu.Instance?.OpenInventoryLoot();
}
