namespace Everglow.Entities;

/// <summary>The tabs of all lists of items; each item belongs to one.</summary>
public enum TabType
{
    All, Weapon, Armor, Helm, Cape, Pet, Amulet, Misc, Enhancement, Buy, Sell, Class, Equip, House, FloorItem, WallItem, Gems, Spellstone
}
