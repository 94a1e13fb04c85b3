using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Tests;

/// <summary>What staff ask for to try out fights: clones, monsters and better equipment.</summary>
public sealed class CloneTests : IDisposable
{
    readonly PracticeHost host = PracticeHost.Start(new PracticeOptions { Trouble = "", Log = _ => { } });

    public void Dispose() => host.Dispose();

    static Task<JObject> Clones(RawPlayer staff, Func<JArray, bool> wanted) =>
        staff.Next("cloneState", state => wanted((JArray)state["clones"]!));

    [Fact]
    public async Task Clones_follow_fight_and_fall_as_ordered_and_stay_behind_when_their_owner_goes()
    {
        using var staff = await new RawPlayer(host, "StaffNora").Arrive();
        staff.Send("tfer", staff.Name, "mumblewood", "", "Enter", "Spawn");
        await staff.Next("AreaJoin");
        await staff.ToCell("Enter");
        staff.Send("cmd", "clone", "add", "0", "3", "2");
        var two = (await Clones(staff, clones => clones.Count == 2))["clones"]!;
        Assert.Equal((3, "follow"), ((int)two[1]!["rank"]!, (string)two[1]!["move"]!));

        staff.Send("mv", "10", "-9", "0", "0", "1");
        await staff.Next("movement", step => (int)step["PlayerID"]! == (int)two[0]!["uid"]! && (float)step["position"]!["x"]! > 5);

        staff.Send("cmd", "clone", "all", "target", "nearest");
        staff.Send("cmd", "clone", "2", "combat", "skills");
        await staff.Next("entityDeath", death => ((string)death["targetString"]!).StartsWith("m:", StringComparison.Ordinal));

        staff.Send("cmd", "clone", "1", "respawn", "on");
        staff.Send("cmd", "clone", "1", "kill");
        await Clones(staff, clones => (bool)clones[0]["dead"]!);
        await Clones(staff, clones => !(bool)clones[0]["dead"]!);

        staff.Send("tfer", staff.Name, "tallowby", "", "Enter", "Spawn");
        await Clones(staff, clones => clones.Count == 0);
    }

    [Fact]
    public async Task A_monster_that_staff_insert_is_there_for_all_who_come_and_players_can_insert_none()
    {
        using var staff = await new RawPlayer(host, "StaffNora").Arrive();
        staff.Send("equipEnh", "0", "2", "5");
        Assert.True((int)(await staff.Next("UpdatePattern"))["pattern"]!["STR"]! > 0);
        staff.Send("cmd", "dbspawn", "", "", "0", "101");
        int inserted = (int)(await staff.Next("spawnMob"))["monBranch"]!["MonMapID"]!;

        using var finn = new RawPlayer(host, "Finn");
        await finn.SignIn();
        finn.Send("firstJoin");
        Assert.Contains(inserted, (await finn.Next("AreaJoin"))["monBranch"]!.Select(monster => (int)monster["MonMapID"]!));
        await finn.ToCell("Enter");
        finn.Send("cmd", "dbspawn", "", "", "0", "101");
        finn.Send("cmd", "clone", "add", "0", "0", "1");
        finn.Send("equipEnh", "0", "2", "5");
        Assert.DoesNotContain(await finn.Within(500), message => (string?)message["Cmd"] is "spawnMob" or "cloneState" or "UpdatePattern");
    }
}
