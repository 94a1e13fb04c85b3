namespace Everglow.PracticeServer;

/// <summary>Checks items: their looks, their contents, and whether players can get them.</summary>
sealed class ItemCheck(Report report, Names names, StepCheck steps)
{
    const string File = "items.json";

    // Item types that this world does not use.
    static readonly ItemType[] unused = [ItemType.None, ItemType.None2];

    readonly WorldData data = names.Data;

    public void Run()
    {
        report.Unique(File, "names", data.Items.Values.Select(i => i.Name));
        foreach (var item in data.Items.Values) Item(item, $"{item.ID} {item.Name}");
        foreach (int id in data.Items.Keys.Except(Sources()))
            report.Bad(File, $"{id} {data.Items[id].Name}", "nobody sells, drops, gives or wears it");
        report.Missing("kinds of item", Enum.GetValues<ItemType>().Except(unused), data.Items.Values.Select(i => i.ItemType));
        report.Missing("equip spots", Enum.GetValues<EquipSpot>(), data.Items.Values.Select(i => i.EquipSpot));
        report.Missing("elements", Enum.GetValues<Element>(), data.Items.Values.Select(i => i.Element));
    }

    void Item(Item item, string entry)
    {
        foreach (int archive in new[] { item.Bundle, item.ClassParticleBundle }.OfType<int>())
            if (!data.Archives.ContainsKey(archive)) report.Bad(File, entry, $"there is no archive {archive}");
        if (item is { IsWorn: true, Bundle: null }) report.Bad(File, entry, "is worn but has no picture");
        if (item.PatternID is { } gem && !data.Gems.ContainsKey(gem)) report.Bad(File, entry, $"there is no gem {gem}");
        foreach (int gift in item.gives ?? [])
            if (!data.Items.ContainsKey(gift)) report.Bad(File, entry, $"gives the unknown item {gift}");
        foreach (var step in item.use?.Nodes ?? []) steps.Step(File, entry, step, Known.Steps);
    }

    IEnumerable<int> Sources() => data.Shops.Values.SelectMany(s => s.items).Select(o => o.ID)
        .Concat(data.Kinds.Values.SelectMany(k => k.Drops).Select(d => d.ID).OfType<int>())
        .Concat(data.Kinds.Values.SelectMany(k => k.Being.equippedItems?.Values.AsEnumerable() ?? []))
        .Concat(data.Machines.Values.Select(m => m.gives?[0]).OfType<int>())
        .Concat(data.Quests.Values.SelectMany(q => q.Rewards.Values).SelectMany(r => r).Select(r => r.ID))
        .Concat(data.Classes.Keys).Concat(data.Items.Values.SelectMany(i => i.gives ?? [])).Append(data.Tasks.RewardItemID);
}
