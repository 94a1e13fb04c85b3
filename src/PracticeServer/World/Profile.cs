namespace Everglow.PracticeServer;

/// <summary>Preferences, portraits, titles and colours that players choose.</summary>
static class Profile
{
    static readonly string[] titles = ["Newly Standing", "Friend of Ladders", "Lamplit", "Soup Enthusiast"];

    [Request("savePrefs")]
    static void SavePreference(GameWorld world, Hero hero, Request request)
    {
        if (!hero.Preferences.ContainsKey(request.Text(0))) return;
        hero.Preferences[request.Text(0)] = request.Text(1) == "True";
        if (request.Text(0) == "ShowPet") Things.ShowPet(hero, world.Data);
        if (request.Text(0) is "ShowHelm" or "ShowCloak")
            hero.Area?.Tell(new JObject { ["Cmd"] = "visChange", ["showHelm"] = hero.Preferences["ShowHelm"],
                ["showCloak"] = hero.Preferences["ShowCloak"], ["uid"] = hero.Uid });
    }

    [Request("savePortrait")]
    static void SavePortrait(GameWorld world, Hero hero, Request request)
    {
        hero.Portrait = request.Int(0);
        hero.Area?.Tell(new JObject { ["Cmd"] = "portraitChange", ["uid"] = hero.Uid, ["portraitPref"] = hero.Portrait });
    }

    static IEnumerable<string> Earned(GameWorld world, Hero hero) =>
        titles.Concat(world.Data.Achievements.Where(a => Achievements.Has(hero, a)).Select(a => a.name));

    [Request("getPlayerTitles")]
    static void Titles(GameWorld world, Hero hero, Request request) =>
        hero.Send(new JObject { ["Cmd"] = "getPlayerTitles", ["Titles"] = new JArray(Earned(world, hero)) });

    [Request("savePlayerTitle")]
    static void SaveTitle(GameWorld world, Hero hero, Request request)
    {
        if (request.Text(0) == "" || Earned(world, hero).Contains(request.Text(0))) hero.Title = request.Text(0);
        else Talking.Warn(hero, "That title is not yours yet.");
        hero.Send(new JObject { ["Cmd"] = "savePlayerTitle", ["CharID"] = hero.CharID, ["Title"] = hero.Title });
        // Others read it in the record of the player, which stops him where it says; so he walks on from there.
        ((hero.X, hero.Y), hero.LastStep) = (Walking.Whereabouts(hero), WorldClock.Now);
        hero.Area?.Tell(new JObject { ["Cmd"] = "AreaAdd", ["userData"] = Records.User(hero, world.Data) }, except: hero);
        hero.Area?.TellCell(hero.Frame, Walking.Movement(hero), except: hero);
    }

    /// <summary>The colours of skin, eyes, hair, base, trim and accessory as numbers, then the hairstyle.</summary>
    [Request("changeColor")]
    static void ChangeLook(GameWorld world, Hero hero, Request request)
    {
        string[] colours = ["SkinColor", "EyeColor", "HairColor", "BaseColor", "TrimColor", "AccessoryColor"];
        for (int i = 0; i < colours.Length; i++) hero.Look[colours[i]] = request.Int(i) & 0xFFFFFF;
        if (world.Data.Hair.FirstOrDefault(h => h.HairID == request.Int(6)) is { } hair)
        {
            Accounts.Wear(hero, hair);
            // Who chooses hair of the other gender wants to be of that gender.
            if (hair.sGen != hero.Gender) SwapGender(world, hero, request);
        }

        var change = new JObject { ["Cmd"] = "changeColor", ["ID"] = hero.Uid, ["hairID"] = hero.Look["HairID"],
            ["hairBundle"] = world.Data.Archive((int)hero.Look["HairBundle"]!) };
        foreach (string colour in colours) change[colour] = hero.Look[colour];
        hero.Area?.Tell(change);
    }

    [Request("genderSwap")]
    static void SwapGender(GameWorld world, Hero hero, Request request)
    {
        hero.Gender = hero.Gender == "M" ? "F" : "M";
        hero.Area?.Tell(new JObject { ["Cmd"] = "genderSwap", ["success"] = true, ["uid"] = hero.Uid, ["gender"] = hero.Gender });
    }

    [Request("getClassSkills")]
    static void ClassSkills(GameWorld world, Hero hero, Request request)
    {
        if (!world.Data.Classes.TryGetValue(request.Int(0), out var job)) { Talking.Warn(hero, "There is no such class."); return; }
        hero.Send(new JObject { ["Cmd"] = "classSkills", ["ItemID"] = request.Int(0), ["skillList"] = Records.Skills(job, world.Data),
            ["passives"] = Records.Passives(job) });
    }

    [Request("inspectPlayer")]
    static void Inspect(GameWorld world, Hero hero, Request request)
    {
        if (world.Find(request.Int(0)) is not { } other) { Talking.Warn(hero, "Whoever that was has left."); return; }
        hero.Send(new JObject { ["Cmd"] = "inspectPlayer",
            ["items"] = new JArray(other.Things.Values.Where(t => t.Equipped).Select(t => t.Record(world.Data))) });
    }
}
