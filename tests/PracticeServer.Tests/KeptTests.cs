using System.Reflection;
using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Tests;

/// <summary>What is there again after the server has ended.</summary>
public sealed class KeptTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("everglow-world-").FullName;
    readonly List<string> log = [];

    string State => Path.Combine(folder, "world.json");

    PracticeHost Start() =>
        PracticeHost.Start(new PracticeOptions { WorldFolder = folder, Log = line => { lock (log) log.Add(line); } });

    /// <summary>Everybody begins on a pad of his map, and the record of a guild is as new as the message.</summary>
    static string WithoutTime(JObject hero)
    {
        (hero["user"]!["x"], hero["user"]!["y"], hero["playerInfo"]!["guild"]!["dateUpdated"]) = (null, null, null);
        return hero.ToString();
    }

    public void Dispose() => Directory.Delete(folder, true);

    [Fact]
    public async Task A_hero_is_the_next_day_as_he_was()
    {
        JObject before;
        using (var host = Start())
        {
            using var ada = await new RawPlayer(host, "Staff Ada").Arrive();
            ada.Send("cmd", "item", "1081");
            await ada.Next("addItems");
            ada.Send("acceptQuest", "1");
            await ada.Next("QuestAccept");
            ada.Send("requestFriend", "Wrenna");
            await ada.Next("addFriend");
            ada.Send("gc", "The Early Risers");
            await ada.Next("newGuild");
            ada.Send("tfer", ada.Name, "mumblewood", "", "Enter", "Spawn");
            await ada.ToCell((string)(await ada.Next("AreaJoin"))["Frame"]!);
            using var again = new RawPlayer(host, "Staff Ada");
            before = await again.SignIn();
        }
        using (var host = Start())
        {
            using var ada = new RawPlayer(host, "Staff Ada");
            var after = await ada.SignIn();
            Assert.Equal(WithoutTime(before), WithoutTime(after));
            ada.Send("firstJoin");
            Assert.Equal("mumblewood", (string?)(await ada.Next("AreaJoin"))["strMapName"]);
        }
    }
}
