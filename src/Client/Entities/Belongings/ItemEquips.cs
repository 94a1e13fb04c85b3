namespace Everglow.Entities;

/// <summary>Which item is worn in which spot.</summary>
public sealed class ItemEquips
{
    const int Empty = -1;
    static readonly EquipSpots[] spots =
    [
        EquipSpots.Head, EquipSpots.Armor, EquipSpots.Class, EquipSpots.Back, EquipSpots.Pet, EquipSpots.Weapon
    ];

    readonly int[] equipIDs = [Empty, Empty, Empty, Empty, Empty, Empty];

    public ItemEquips() { }
    public ItemEquips(ItemEquips other) => other.equipIDs.CopyTo(equipIDs, 0);

    /// <summary>The id of the item; -1 for an empty spot, 0 for a spot in which nothing is worn.</summary>
    public int this[EquipSpots spot]
    {
        get => Array.IndexOf(spots, spot) is >= 0 and var at ? equipIDs[at] : 0;
        set
        {
            if (Array.IndexOf(spots, spot) is >= 0 and var at) equipIDs[at] = value;
        }
    }

    public IEnumerable<int> GetItemIDs() => equipIDs.Where(static id => id != Empty);

    public void Clear(EquipSpots spot) => this[spot] = Empty;
}
