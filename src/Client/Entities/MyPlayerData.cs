/*
 * Keeps what this client knows of its own character, and a record by name of the other players
 * whose cape or pet is hidden. The hide and show methods all end in two setters, which store the
 * flag, drop the entry once it hides nothing, and then update that player if he is found. The
 * queries only read the record. Furniture is merged by ID, and each addition notifies the
 * inventory.
 */
using Everglow.Settings;
using Everglow.Skills;

namespace Everglow.Entities;

/// <summary>Data of the player's own character that no other client gets, and what the player hides of others.</summary>
public sealed class MyPlayerData
{
    public sealed class OtherPlayerHidingOptions
    {
        public bool hideCape, hidePet;
    }

    /// <summary>
    /// Names are compared without regard to case, so "Bob" and "bob" share one entry.
    /// </summary>
    readonly Dictionary<string, OtherPlayerHidingOptions> otherPlayersHidingOptions = new(StringComparer.OrdinalIgnoreCase);

    public PlayerInfo? Info;
    public Inventory playerInventory = new();
    public CharacterClass ClassData { get; } = new();
    public List<HouseItem> houseItems = [];

    /// <summary>Whether the bag has room for more items.</summary>
    public bool hasInventorySpace(int numberOfItems) => Info?.BagSlots >= playerInventory.ItemCount + numberOfItems;

    /// <summary>Adds furniture, or its quantity to what is there.</summary>
    public void addHouseItem(HouseItem newItem)
    {
        // Holding 2 and adding 3 of the same ID leaves one entry with 5, which takes the newer
        // CharItemID; newItem itself is then not stored.
        if (houseItems.Find(item => item.ID == newItem.ID) is { } held)
        {
            held.Quantity += newItem.Quantity;
            held.CharItemID = newItem.CharItemID;
        }
        else houseItems.Add(newItem);
        playerInventory.NotifyItemsUpdated();
    }

    /// <summary>
    /// Creates an entry when the name has none, so even a mere lookup adds one; null comes back
    /// only for a null or empty name.
    /// </summary>
    public OtherPlayerHidingOptions? GetOtherPlayerHidingOptions(string? name)
    {
        if (string.IsNullOrEmpty(name)) return null;
        if (!otherPlayersHidingOptions.TryGetValue(name, out var options)) otherPlayersHidingOptions[name] = options = new();
        return options;
    }

    /// <summary>
    /// Reads without creating an entry, unlike GetOtherPlayerHidingOptions, so asking about
    /// strangers does not fill the dictionary.
    /// </summary>
    public bool IsOtherPlayerCapeHidden(string? name) =>
        !string.IsNullOrEmpty(name) && otherPlayersHidingOptions.GetValueOrDefault(name) is { hideCape: true };
    public bool IsOtherPlayerPetHidden(string? name) =>
        !string.IsNullOrEmpty(name) && otherPlayersHidingOptions.GetValueOrDefault(name) is { hidePet: true };

    public void HideOtherPlayerCape(string? name) => SetOtherPlayerCapeVisibility(name, true);
    public void ShowOtherPlayerCape(string? name) => SetOtherPlayerCapeVisibility(name, false);
    public void HideOtherPlayerPet(string? name) => SetOtherPlayerPetVisibility(name, true);
    public void ShowOtherPlayerPet(string? name) => SetOtherPlayerPetVisibility(name, false);

    public void SetOtherPlayerCapeVisibility(string? name, bool hidden)
    {
        if (GetOtherPlayerHidingOptions(name) is not { } options) return;
        options.hideCape = hidden;
        // The record is settled before the figure is touched, and it stays even if the player is
        // not found now.
        DropIfUnused(name!, options);
        if (Entity.getPlayerByNameString(name) is { isMainPlayer: false } player) player.figure.ShowCape();
    }

    public void SetOtherPlayerPetVisibility(string? name, bool hidden)
    {
        if (GetOtherPlayerHidingOptions(name) is not { } options) return;
        options.hidePet = hidden;
        DropIfUnused(name!, options);
        if (Entity.getPlayerByNameString(name) is { isMainPlayer: false, petGO: { } pet } && pet.IsAlive())
            pet.IsActive = SettingsManager.ShowOtherPets && !hidden;
    }

    /// <summary>
    /// With cape and pet both hidden, showing the cape keeps the entry for the pet's sake; showing
    /// the pet too removes it.
    /// </summary>
    void DropIfUnused(string name, OtherPlayerHidingOptions options)
    {
        if (options is { hideCape: false, hidePet: false }) otherPlayersHidingOptions.Remove(name);
    }

    /// <summary>Applies a changed setting to all other players.</summary>
    public void ReapplyOtherPlayerHidingOptions()
    {
        // Loops over a copy, because the setters can remove and add entries, and adding during
        // enumeration would throw.
        foreach (var (name, options) in otherPlayersHidingOptions.ToArray())
        {
            SetOtherPlayerCapeVisibility(name, options.hideCape);
            SetOtherPlayerPetVisibility(name, options.hidePet);
        }
    }
}
