namespace Everglow.PracticeServer;

/// <summary>Using consumable items of the bag.</summary>
static class Spellstones
{
    const int Slot = 5;

    /// <summary>Puts soup on the sixth key if the player carried nothing before that could be there.</summary>
    /// <param name="added">How much of it he has just got.</param>
    public static void TakeInHand(Hero hero, Thing soup, int added, WorldData data)
    {
        if (data.Items[soup.ID] is { ItemType: ItemType.Spellstone, use.heal: > 0 } && soup.Quantity == added
            && !hero.Things.Values.Any(other => other != soup && !other.Banked && data.Items[other.ID].ItemType == ItemType.Spellstone))
            PutInSlot(hero, soup.ID);
    }

    public static void PutInSlot(Hero hero, int id) =>
        hero.Send(new JObject { ["Cmd"] = "setSpellstoneQuickslot", ["Success"] = true, ["itemID"] = id });

    [Request("useSpellstone")]
    static void Use(GameWorld world, Hero hero, Request request)
    {
        int id = request.Int(0);
        if (hero.Condition == Condition.Dead || world.Data.Items.GetValueOrDefault(id)?.use is not { } use) return;
        if (Things.Count(hero, id) < 1)
        {
            Casts.Refuse(hero, -1, "You have none left.");
            // He still sees some, because he has missed that he ate the last.
            Things.TellLost(hero, (id, world.Data.Items[id].StackSize));
            return;
        }
        if (hero.Skills.ReadyAt.GetValueOrDefault(Slot) > WorldClock.Now) { Casts.Refuse(hero, -1, "Not so fast. Chew."); return; }
        if (use.heal is > 0 && hero.HP >= hero.Stats.MaxHP) { Casts.Refuse(hero, -1, "You are full already."); return; }
        hero.Skills.ReadyAt[Slot] = WorldClock.Now + use.cd;

        var attack = new Attack(StepStatus.Success, false, [.. use.Nodes,
            new JObject { ["Name"] = "Cooldown", ["Slot"] = Slot, ["CD"] = use.cd }]);
        var message = Steps.Attack(attack, hero.Target, -1, new() { ["$caster"] = hero.Target }, world.Data, _ =>
        {
            int amount = use.heal ?? 0;
            hero.HP = Math.Min(hero.Stats.MaxHP, hero.HP + amount);
            return [(hero.Target, Hits.Regular, -amount, hero.HP)];
        });
        hero.Area?.TellCell(hero.Frame, message);
        if (Shapes.Remember(hero, message)) world.Clock.After(use.cd, () => Shapes.TurnBack(hero));
        Things.Lose(hero, (id, 1));
        Tasks.Progress(world, hero, TaskKind.UseSpellstone, id);
    }
}
