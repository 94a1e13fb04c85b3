/*
 * Keeps players and hostile monsters attacking each other and reports time and allocations per
 * frame, once with sword hits only and once with all skills. Measure gathers both sides, waits
 * until the fighters' class bundles are ready, and runs the same Strike schedule twice, keeping
 * the second result. Use turns a JSON template into an attack and executes it.
 */
using Everglow.Assets;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Benchmarks;

/// <summary>Many players and monsters that attack each other in one place.</summary>
static class FightBenchmark
{
    /// <summary>
    /// Each attacker strikes once in 90 frames, thus ten times in 900.
    /// </summary>
    const int Frames = 900, Turn = 90;

    // Melee hits, projectiles, homing projectiles and meteors, with damage numbers, sounds and effects.
    static readonly string[] Skills =
    [
        """[{"Name":"Damage","Targets":["$"],"DamageTypes":[0],"Damages":[3],"TargetHPs":[900]},{"Name":"SoundFX","Sound":"SFX_Whoosh_Medium_A","Animation":"Attack1","Time":0.2},{"Name":"PlayerAnimation","Animation":"Attack1"}]""",
        """[{"Name":"Damage","Targets":["$"],"DamageTypes":[0],"Damages":[3],"TargetHPs":[900]},{"Name":"SpellAnimation","FX":"Projectile","SpellGraphic":"Spark","SpellImpact":"Hit-Spark","AttachImpact":"Cast","Animation":"Cast1","targets":["$"],"ProjSpeed":30}]""",
        """[{"Name":"Damage","Targets":["$"],"DamageTypes":[1],"Damages":[9],"TargetHPs":[900]},{"Name":"SpellAnimation","FX":"Meteor","SpellGraphic":"Word","SpellImpact":"Hit-Word","Animation":"Cast1","targets":["$"],"X":3}]""",
        """[{"Name":"Damage","Targets":["$"],"DamageTypes":[0],"Damages":[3],"TargetHPs":[900]},{"Name":"SpellAnimation","FX":"Homing","SpellGraphic":"Wisp","SpellImpact":"Hit-Wisp","Animation":"Stab","targets":["$"]}]""",
    ];

    public static void Run()
    {
        Measure(40, 20, 1, 1.2, "people who fight 20 monsters with swords");
        Measure(10, 30, Skills.Length, 1.2, "people with everything they have against 30 monsters");
    }

    /// <summary>
    /// Skills is how many templates, counted from the first, the players may use. Monsters use the
    /// first one regardless.
    /// </summary>
    static void Measure(int people, int monsters, int skills, double allowed, string what)
    {
        using var town = new Town(people);
        town.BringMonsters(monsters);
        // Only players with a body in the scene can fight, and at most the wanted number is taken.
        List<Player> fighters = [.. Entity.playersByID.Values.Where(static player => !player.isMainPlayer && player.eGO != null)
            .Take(people)];
        List<Monster> enemies = [.. Area.currentArea!.Monsters.Values.Where(static monster => monster.isHostile)];
        for (int i = 0; i < fighters.Count; i++) fighters[i].ChangeClassBundle(Archives[i % 2]);
        town.Until(() => fighters.TrueForAll(static it => it.isClassBundleReady), "the effects");
        // Offsets of 7 frames between fighters and 11 between monsters keep the attacks from
        // falling into one frame. Neither list may be empty, because the remainder by its count
        // picks the target.
        void Strike(int frame)
        {
            // The skill moves on by one each turn: with four skills, fighter 3 strikes at frame 69
            // with skill 3 and at frame 159 with skill 0.
            for (int i = 0; i < fighters.Count; i++)
                if ((frame + i * 7) % Turn == 0) Use(fighters[i], enemies[i % enemies.Count], Skills[(i + frame / Turn) % skills]);
            for (int i = 0; i < enemies.Count; i++)
                if ((frame + i * 11) % Turn == 0) Use(enemies[i], fighters[i % fighters.Count], Skills[0]);
        }
        town.Measure(Frames, Strike, 0.9);                    // warm-up: loads effects and compiles code
        var (time, garbage) = town.Measure(Frames, Strike, 0.9);
        Table.Add($"{people} {what}", time, allowed, 0, garbage);
    }

    static readonly AssetBundleData[] Archives = [new("classes/lampwright.ostrel3d") { VersionContent = 1 },
        new("classes/farlight.ostrel3d") { VersionContent = 1 }];

    /// <summary>
    /// Puts the target in place of each $ before parsing, so a template may use that sign for
    /// nothing else. The text is parsed anew for each attack, which therefore owns its nodes.
    /// </summary>
    static void Use(Entity caster, Entity target, string nodes) =>
        new ResponseAttack
        {
            Caster = caster.TargetString,
            Nodes = JArray.Parse(nodes.Replace("$", target.TargetString)),
            Slot = -1,
            Wait = true,
            StatusCode = NodeStatusCode.Success,
        }.Execute();
}
