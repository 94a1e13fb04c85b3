/*
 * Numbers the kinds of items by their order in the list.
 */
namespace Everglow.Entities;

/// <summary>What kind of thing an item is.</summary>
public enum iType
{
    None, Item, Note, QuestItem, Resource, Enhancement, Sword, Dagger, Axe, Mace, Staff, Wand, Helm, Ring, Necklace, Cape, None2, Belt,
    Pet, Gun, Polearm, Class, Armor, House, WallItem, FloorItem, ServerUse, ClientUse, Guild, Building, Bow, Whip, Gauntlet,
    /// <summary>
    /// Misc is 35, Elixir jumps to 42, and Trait ends at 45.
    /// </summary>
    HandGun, Rifle, Misc, Elixir = 42, Pattern, Spellstone, Trait,
}
