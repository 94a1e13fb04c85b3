/*
 * Handles a hero's own settings and looks, plus two lookups of class skills and of another hero's
 * equipment. Requests.Play calls the public methods, and each reads its words from the request by
 * position. Changes go straight onto the hero. What neighbours must see is told to the hero's
 * area, if there is one, and the other answers go to the hero alone. Input that fails a check is
 * dropped without an answer.
 */
using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Play;

/// <summary>What players choose about themselves: wishes, portraits, titles, colours.</summary>
static class Profile
{
    static readonly string[] titles = ["Newly Standing", "Friend of Ladders", "Lamplit", "Soup Enthusiast"];

    public static void SaveWish(GameWorld world, Hero hero, Request request)
    {
        // Only wishes already in the dictionary can be set, so a request adds no new keys. Exactly
        // "True" stores true; other text, "true" included, stores false.
        if (!hero.Wishes.ContainsKey(request.Text(0))) return;
        hero.Wishes[request.Text(0)] = request.Text(1) == "True";
        if (request.Text(0) is "ShowHelm" or "ShowCloak")
            hero.Area?.Tell(new JObject { ["Cmd"] = "visChange", ["showHelm"] = hero.Wishes["ShowHelm"], ["showCloak"] = hero.Wishes["ShowCloak"],
                ["uid"] = hero.Uid });
    }

    public static void SavePortrait(GameWorld world, Hero hero, Request request)
    {
        hero.Portrait = request.Int(0);
        hero.Area?.Tell(new JObject { ["Cmd"] = "portraitChange", ["uid"] = hero.Uid, ["portraitPref"] = hero.Portrait });
    }

    /// <summary>
    /// The fixed titles come first, then the name of each achievement for which Tasks.Has holds.
    /// Titles and SaveTitle both use this, so the list shown and the check agree.
    /// </summary>
    static IEnumerable<string> Earned(GameWorld world, Hero hero) =>
        titles.Concat(world.Data.Achievements["achievements"]!.Where(a => Tasks.Has(hero, a)).Select(a => (string)a["name"]!));

    public static void Titles(GameWorld world, Hero hero, Request request) =>
        hero.Send(new JObject { ["Cmd"] = "getPlayerTitles", ["Titles"] = new JArray(Earned(world, hero)) });

    public static void SaveTitle(GameWorld world, Hero hero, Request request)
    {
        // An empty text takes the title off and needs no check.
        if (request.Text(0) != "" && !Earned(world, hero).Contains(request.Text(0))) return;
        hero.Title = request.Text(0);
        hero.Send(new JObject { ["Cmd"] = "savePlayerTitle", ["CharID"] = hero.Uid, ["Title"] = hero.Title });
    }

    /// <summary>Skin, eyes, hair, base, trim and accessory as numbers, then the hair.</summary>
    public static void ChangeLook(GameWorld world, Hero hero, Request request)
    {
        var colours = new[] { "SkinColor", "EyeColor", "HairColor", "BaseColor", "TrimColor", "AccessoryColor" };
        // The mask keeps the low 24 bits: 0x1FF8800 is stored as 0xFF8800, and -1 as 0xFFFFFF.
        for (var i = 0; i < colours.Length; i++) hero.Look[colours[i]] = request.Int(i) & 0xFFFFFF;
        // A hair number that hair shop 1 lacks leaves the hair alone, while the colours still
        // change. This comes before the message is built, because the message reads the hair from
        // hero.Look.
        if (world.Data.HairShop[1]["hair"]!.FirstOrDefault(h => (int)h["HairID"]! == request.Int(6)) is JObject hair) Accounts.Wear(hero, hair);

        var change = new JObject { ["Cmd"] = "changeColor", ["ID"] = hero.Uid, ["hairID"] = hero.Look["HairID"],
            ["hairBundle"] = world.Data.Archive((int)hero.Look["HairBundle"]!) };
        foreach (var colour in colours) change[colour] = hero.Look[colour];
        hero.Area?.Tell(change);
    }

    public static void SwapGender(GameWorld world, Hero hero, Request request)
    {
        hero.Gender = hero.Gender == "M" ? "F" : "M";
        hero.Area?.Tell(new JObject { ["Cmd"] = "genderSwap", ["success"] = true, ["uid"] = hero.Uid, ["gender"] = hero.Gender });
    }

    public static void ClassSkills(GameWorld world, Hero hero, Request request)
    {
        if (!world.Data.Class.TryGetValue(request.Int(0), out var job)) return;
        hero.Send(new JObject { ["Cmd"] = "classSkills", ["ItemID"] = request.Int(0), ["skillList"] = Records.Skills(job),
            ["passives"] = job["passives"]!.DeepClone() });
    }

    public static void Inspect(GameWorld world, Hero hero, Request request)
    {
        if (world.Find(request.Int(0)) is not { } other) return;
        hero.Send(new JObject { ["Cmd"] = "inspectPlayer",
            ["items"] = new JArray(other.Things.Values.Where(t => t.Equipped).Select(t => t.Record(world.Data))) });
    }
}
