namespace Everglow.PracticeServer;

/// <summary>Experience, gold, class points and levels.</summary>
static class Growth
{
    public static JObject Reward(Hero hero, int exp = 0, int gold = 0, int classPoints = 0, int monster = -1, JArray? objectives = null,
        JArray? items = null)
    {
        var reward = new JObject { ["Cmd"] = "rewardPlayer", ["ExpTotal"] = hero.Exp, ["classID"] = -1, ["monMapID"] = monster,
            ["showGold"] = gold > 0, ["showDropWindow"] = items != null };
        if (exp > 0) reward["Exp"] = new JObject { ["val"] = exp, ["bonus"] = 0 };
        if (gold > 0) reward["Gold"] = new JObject { ["val"] = gold, ["bonus"] = 0 };
        if (classPoints > 0) reward["CP"] = new JObject { ["val"] = classPoints, ["bonus"] = 0 };
        if (objectives != null) reward["questObjectives"] = objectives;
        if (items != null) reward["items"] = items;
        return reward;
    }

    public static void Earn(GameWorld world, Hero hero, int exp, int gold, int classPoints, int monster = -1, JArray? items = null)
    {
        var data = world.Data;
        var job = Balance.ClassItem(hero, data);
        int rank = Balance.Rank(job.Quantity);
        job.Quantity = Math.Min(job.Quantity + classPoints, data.Items[job.ID].StackSize);
        hero.Gold += gold;

        int before = hero.Level;
        for (hero.Exp += exp; hero.Level < data.TopLevel && hero.Exp >= data.Level(hero.Level).ExpToLevel; hero.Level++)
            hero.Exp -= data.Level(hero.Level).ExpToLevel;
        if (hero.Level == data.TopLevel) hero.Exp = 0;
        hero.Send(Reward(hero, exp, gold, classPoints, monster, items: items));

        bool learns = Balance.Rank(job.Quantity) > rank;
        if (hero.Level > before) LevelUp(world, hero);
        else if (learns)
        {
            Balance.Refresh(hero, data);
            Auras.TellSpeed(hero);
        }
        if (learns) Casts.TellStock(world, hero);
    }

    public static void LevelUp(GameWorld world, Hero hero)
    {
        Balance.Refresh(hero, world.Data);
        hero.HP = hero.Stats.MaxHP;
        hero.Area?.Tell(new JObject
        {
            ["Cmd"] = "LevelUp", ["unm"] = hero.Name, ["Level"] = hero.Level, ["HPMax"] = hero.Stats.MaxHP,
            ["ExpToLevel"] = world.Data.Level(hero.Level).ExpToLevel, ["Exp"] = hero.Exp
        });
        hero.Area?.TellCell(hero.Frame, Balance.Update(hero));
    }
}
