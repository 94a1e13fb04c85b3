using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Tests;

/// <summary>Whom monsters hit, and when they cannot.</summary>
public sealed class MonsterTests : IDisposable
{
    const string Foe = "m:-1";

    readonly PracticeHost host = PracticeHost.Start(new PracticeOptions { Trouble = "" });

    public void Dispose() => host.Dispose();

    static bool Hurts(JObject line) => (string?)line["Cmd"] == "Attack" && ((string)line["Caster"]!)[0] == 'm'
        && line["Nodes"]!.Any(static node => node["Damages"]?.Any() == true);

    [Theory, InlineData(false), InlineData(true)]
    public async Task A_stun_breaks_off_what_a_monster_has_begun(bool isStunned)
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        await RawPlayer.Trouble(host, "player=Nora&spar=105");
        await RawPlayer.Trouble(host, "player=Nora&strike=Lamplight Rings");
        await nora.Next("MonReq");
        if (isStunned)
        {
            await nora.Use(1, Foe);
            await nora.Next("statusEffect", static it => (int)it["status"]! == 0);
        }
        nora.Send("gmah", Foe, "TileWave", "0", "1");
        Assert.Equal(!isStunned, ((List<JObject>)[.. await nora.Heard(), .. await nora.Within(100)]).Exists(Hurts));
    }

    [Theory, InlineData(0), InlineData(-1), InlineData(1)]
    public async Task A_projectile_hits_who_stands_still_or_moves_along_its_line(int moves)
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        await RawPlayer.Trouble(host, "player=Nora&spar=101");
        var foe = (await nora.Next("spawnMob"))["monBranch"]!;
        var (x, y) = ((float)foe["x"]!, (float)foe["y"]!);
        nora.Send("mv", $"{x - 5}", $"{y}", "0", "0", "1");
        await nora.Heard();
        await RawPlayer.Trouble(host, "player=Nora&strike=Spit");
        nora.Send("mv", $"{x - 5 + 3 * moves}", $"{y}", "0", "0", "1");
        await nora.Next("Attack", Hurts, 1500);
    }

    [Fact]
    public async Task Who_has_fought_and_is_back_before_the_monster_falls_has_his_share()
    {
        using var nora = await Meet("Nora");
        using var finn = await Meet("Finn");
        // They may miss.
        foreach (var hero in (RawPlayer[])[nora, finn])
            while ((await Hit(hero)).Damage == 0) { }
        await RawPlayer.Trouble(host, "reset=Finn");
        await finn.End();
        using var again = await new RawPlayer(host, "Finn").Arrive();
        while ((await Hit(nora)).Left > 0) { }
        await again.Next("rewardPlayer", static it => (int)it["monMapID"]! == 1);

        async Task<RawPlayer> Meet(string name)
        {
            var hero = await new RawPlayer(host, name).Arrive();
            hero.Send("tfer", name, "mumblewood", "0", "Enter", "Spawn");
            await hero.Next("AreaJoin");
            await hero.ToCell("Enter");
            hero.Send("mv", "-13", "-6", "0", "0", "1");
            return hero;
        }
        async Task<(int Damage, int Left)> Hit(RawPlayer hero)
        {
            for (int tries = 0; tries < 50; tries++)
            {
                host.Advance(2100);
                await hero.Heard();             // the blows of others
                var blow = (await hero.Use(0, "m:1"))["Nodes"]?.FirstOrDefault(static node => (string?)node["Name"] == "Damage");
                if (blow != null) return ((int)blow["Damages"]![0]!, (int)blow["TargetHPs"]![0]!);
            }
            throw new TimeoutException($"{hero.Name} cannot hit it.");
        }
    }

    [Fact]
    public async Task Wolves_look_for_a_puddle_only_when_it_has_stood_up_again()
    {
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        nora.Send("equipItem", "1042");
        nora.Send("tfer", nora.Name, "mumblewood", "0", "Enter", "Spawn");
        await nora.Next("AreaJoin");
        await nora.ToCell("Brambles");
        nora.Send("mv", "-14", "-7", "0", "0", "1");
        await nora.Next("MonReq");
        await nora.Use(3, "");
        await nora.Use(1, "m:6");
        await nora.Use(4, "");
        // It ends the fight, and with it the automatic attack.
        await nora.Next("ChangeState", static it => (int)it["State"]! == 1);
        // Moths and wounds go on.
        nora.Send("pmah", "PlayerHitStream:3", "m:6");
        await nora.Next("Attack", static it => it["Nodes"]!.Any(static node => (string?)node["Name"] == "InstantDamage"));
        await nora.Next("DoTTick");
        Assert.DoesNotContain(await nora.Within(3000), static line => (string?)line["Cmd"] is "MonReq" or "ChangeState" or "monLeash");
        await nora.Next("MonReq", patience: 5000);
    }
}
