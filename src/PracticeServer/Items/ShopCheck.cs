namespace Everglow.PracticeServer;

/// <summary>Checks shops: every offered item exists, and locked offers can be unlocked.</summary>
sealed class ShopCheck(Report report, Names names, StepCheck steps)
{
    const string File = "shops.json";

    readonly WorldData data = names.Data;

    public void Run()
    {
        report.Unique(File, "ShopItemID", data.Shops.Values.SelectMany(s => s.items).Select(o => o.ShopItemID));
        foreach (var shop in data.Shops.Values) Shop(shop, $"shop {shop.shopID}");
    }

    void Shop(Shop shop, string entry)
    {
        foreach (var offer in shop.items)
            foreach (int id in offer.Tokens.Select(t => t.ID).Append(offer.ID))
                if (!data.Items.ContainsKey(id)) report.Bad(File, $"{entry} offer {offer.ShopItemID}", $"there is no item {id}");

        foreach (int id in shop.lockedItems.Concat(shop.unlocks.Keys).Concat(shop.gemPreviews.Keys)
            .Except(shop.items.Select(o => o.ShopItemID)))
            report.Bad(File, entry, $"there is no offer {id}");
        if (!shop.lockedItems.ToHashSet().SetEquals(shop.unlocks.Keys)) report.Bad(File, entry, "a locked offer never opens");
        foreach (var wants in shop.unlocks.Values) steps.Requirement(File, entry, wants, true);
        foreach (int gem in shop.gemPreviews.Values.Where(g => !data.Gems.ContainsKey(g)))
            report.Bad(File, entry, $"there is no gem {gem}");
    }
}
