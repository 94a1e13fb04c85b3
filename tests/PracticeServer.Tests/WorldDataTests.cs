using System.Collections.Concurrent;

namespace Everglow.PracticeServer.Tests;

/// <summary>The data of the practice world has no errors, and the check finds errors if there are any.</summary>
public sealed class WorldDataTests
{
    static readonly string content = ContentFolder.Find(null);

    [Fact]
    public void All_references_exist_and_all_requirements_can_be_met()
    {
        Assert.Empty(DataCheck.Run(content, out _));
    }

    [Theory]
    [InlineData("quests.json", "\"QOID\": 21, \"QOType\": \"Kill\", \"RefIDs\": \"101\"",
        "\"QOID\": 21, \"QOType\": \"Kill\", \"RefIDs\": \"777\"",
        "2 Jelly in the Oil: Mirelets thinned out: there is nothing called 777")]
    [InlineData("items.json",
        "\"PrefabName\": \"dagger\",\n   \"MobileCompatibility\": 2, \"DPS\": 7, \"DamageRange\": 0.1, \"PatternID\": 1",
        "\"PatternID\": 99", "1001 Butter Knife: there is no gem 99")]
    [InlineData("places.json", "\"tallowby/Enter@Lane\"", "\"tallowby/Enter@Roof\"",
        "tallowby/Lane: there is no pad Roof in tallowby/Enter")]
    [InlineData("places.json", "\"PrefabName\": \"rooftop\"", "\"PrefabName\": \"roof\"", "rooftop: its archive has no roof.xml")]
    [InlineData("items.json", "hair/curls.ostrel3d", "hair/curl.ostrel3d", "there is no folder for hair/curl.ostrel3d")]
    [InlineData("cutscenes.json", "\"map-land.png\": ", "\"map-sea.png\": ", "map-sea.png: is not in the folder of images")]
    [InlineData("dialogs.json", "\"strData\": \"/hear 11\"", "\"strData\": \"/sing 11\"", "there is no command sing")]
    [InlineData("items.json", "\"UpgradeOnly\"", "\"UpgradOnly\"", "Could not find member 'UpgradOnly'")]
    [InlineData("places.json", "\"DisplayName\": \"Mumblewood\", ", "", "Required property 'DisplayName' not found")]
    [InlineData("monsters.json", "\"boss\"", "\"bos\"", "Could not find member 'bos'")]
    [InlineData("monsters.json", "\"everyMs\"", "\"everyMS \"", "Could not find member 'everyMS '")]
    [InlineData("monsters.json", "{\"Name\": \"Particle\", \"Particle\": \"Claw\"", "{\"Name\": \"Damage\"}, {\"Name\": \"Particle\"",
        "Bramblewolf, Pounce: Damage must stand before the MonsterLeap")]
    [InlineData("monsters.json", "\"Particle\": \"Claw\"", "\"Particle\": \"Paw\"",
        "Bramblewolf, Pounce: Particle: there is no effect Paw")]
    [InlineData("monsters.json", "SFX_Impact_Fire_A", "SFX_Impact_Soup",
        "Emberlet, Hiccup: InstantDamage: there is no sound SFX_Impact_Soup")]
    [InlineData("skills.json", "\"Animation\": \"Loose\"", "\"Animation\": \"Shove\"", "the clip of Shove has no mark ShowSpellGraphic")]
    [InlineData("skills.json", "{\"Name\": \"Afterwards\", \"Time\": 180},", "", "so that the hit comes before the push")]
    [InlineData("skills.json", "\"Power\": 3.4", "\"Powr\": 3.4", "Long Word: Damage has no field Powr")]
    [InlineData("quests.json", "\"againMs\": ", "\"againMs\": \"soon\", \"onQuest\": ", "Could not convert string to integer: soon")]
    public void Broken_references_are_reported_with_file_and_entry(string file, string good, string bad, string problem)
    {
        using var copy = new ContentCopy((file, good, bad));
        Assert.Contains(DataCheck.Run(copy.Folder, out _), p => p.StartsWith(file, StringComparison.Ordinal) && p.Contains(problem));
    }

    [Fact]
    public void A_film_that_staff_could_publish_may_stand_in_the_files()
    {
        const string Film = """
            {"ID": null, "cutsceneName": null, "cutsceneDescription": null, "idCount": 2, "boxCount": 1, "trackCount": 0, "sfxCount": 0,
            "completeActions": null, "frames": [["Load{0|201|npc}", "SpawnBox{0}"], ["Camera{1|900|0|1|0|2 0|0}"],
            ["Box{0|0|0|1|1|1|1|Marla|Load the oven.|0|0|38|935A36|FFF6E2|FFF9EA|2E2318|-1|0|0}",
            "Object{0|1|1|10|2|0|0|0|2 0|FFFFFFFF|0|0|1}"], []]}
            """;
        using var copy = new ContentCopy(("cutscenes.json", "\"cutscenes\": {", $"\"cutscenes\": {{\"9\": {Film},"));
        Assert.Empty(DataCheck.Run(copy.Folder, out _));
    }

    [Fact]
    public void A_template_that_was_copied_in_part_is_named()
    {
        using var copy = new ContentCopy();
        string archives = Path.Combine(copy.Folder, "Archives");
        Directory.Delete(archives);
        Directory.CreateDirectory(archives);
        foreach (string folder in Directory.GetDirectories(Path.Combine(content, "Archives")))
            Directory.CreateSymbolicLink(Path.Combine(archives, Path.GetFileName(folder)), folder);
        File.WriteAllText(Path.Combine(archives, "Half.xml"), "<Object><Use templ");
        Assert.StartsWith(Path.Combine("Archives", "Half.xml: "), Assert.Single(DataCheck.Run(copy.Folder, out _)));
    }

    [Fact]
    public void A_world_that_cannot_be_loaded_says_why()
    {
        using var copy = new ContentCopy(("places.json", "\"DisplayName\": \"Mumblewood\", ", ""));
        using var told = new BlockingCollection<string>();
        using var host = PracticeHost.Start(new PracticeOptions { ContentFolder = copy.Folder, Log = static _ => { }, Warning = told.Add });
        Assert.True(told.TryTake(out string? why, 10_000));
        Assert.Contains("places.json, Required property 'DisplayName' not found", why);
    }
}
