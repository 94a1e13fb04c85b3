namespace Everglow.PracticeServer;

/// <summary>All of "shops.json".</summary>
sealed record ShopsFile(string about, Shop[] shops, HairShop[] hairShops) : Entry;

/// <summary>A shop; 'unlocks' and 'gemPreviews' go by ShopItemID.</summary>
sealed record Shop(int shopID, string Name, bool staffOnly, bool upgradeOnly, bool houseShop, bool mergeShop, string Location,
    Offer[] items, int[] lockedItems, Dictionary<int, Requirement> unlocks, Dictionary<int, int> gemPreviews);

/// <param name="HasFilm">Whether its map shows how the player gets it, so that no message has to say it.</param>
sealed record Offer(int ShopItemID, int ID, int Cost, int QuantityRemain, string? RequireText, int? TokID, int? TokQty, string? TokName,
    Price[]? turnins, bool HasFilm = false) : Entry
{
    /// <summary>The remaining stock; below zero it is unlimited.</summary>
    public int QuantityRemain { get; set; } = QuantityRemain;

    /// <summary>The items that it costs besides money.</summary>
    public (int ID, int Quantity)[] Tokens =>
        [.. (turnins ?? []).Select(part => (part.ItemID, part.quantity)), .. TokID is { } token ? new[] { (token, TokQty ?? 1) } : []];
}

sealed record Price(int ItemID, int quantity, string Name);
sealed record HairShop(int HairShopID, Hair[] hair);
sealed record Hair(int HairID, string sFile, string sName, string sGen, int bundle) : Entry;
