namespace Everglow.Entities;

/// <summary>Where an item is worn or placed.</summary>
public enum EquipSpots { blank, None, Weapon, Head, Back, Pet, Class, Armor, House, HouseItem, Amulet, GuildItem }
