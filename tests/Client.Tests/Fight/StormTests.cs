using Everglow.Assets;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.World;
using Newtonsoft.Json;

namespace Everglow.Client.Tests.Fight;

/// <summary>
/// Hits, misses, healing, auras, deaths, monster shapes, clothes and changes of cells in any order: in
/// the end all entities are as the server has them.
/// </summary>
public sealed class StormTests : IDisposable
{
    const string Guest = "p:901";

    readonly Arena arena = new();
    readonly List<string> told = [];
    readonly Dictionary<string, int> health = [], energy = [];
    readonly HashSet<string> dead = [], shaped = [], dazed = [];
    Random random = new();
    bool isGuestHere = true;

    public void Dispose() => arena.Dispose();

    GameRun Run => arena.Run;
    static Entity It(string who) => Area.currentArea!.GetEntityByTargetString(who)!;
    static AssetBundleData Puddles => new("monsters/mirelets.ostrel3d") { ID = 10, VersionContent = 1 };
    bool Once(int times) => random.Next(times) == 0;
    bool IsThere(string who) => !dead.Contains(who) && (who != Guest || isGuestHere);

    static int Parts(Entity who)
    {
        var all = new List<SpriteRenderer>();
        (who is Player ? who.avtGO! : who.eGO!).GetAllBelow(all);
        return all.Count(static part => part.Enabled && part.Color.A > 0.3f);
    }

    void Say(string what, Action message)
    {
        told.Add(what);
        Run.Do(message);
    }

    [Theory, InlineData(1), InlineData(3), InlineData(8), InlineData(24)]
    public void All_entities_end_in_the_state_of_the_server(int seed)
    {
        random = new(seed);
        Run.Trouble("silent=1");
        var user =
            JsonConvert.DeserializeObject<ComUserData>(JsonConvert.SerializeObject(Area.areaData!.uoBranch!.First(user =>
                user.eqp?.Count > 0)))!;
        (user.uid, user.Name, user.strFrame, user.x, user.y, user.intState, user.intHP) = (901, "Guest", "Enter", 0, -12, 1, user.intHPMax);
        Run.Do(() => new ResponseAreaAdd { userData = user }.Execute());
        Run.Do(() => Arena.Put(901, -4));
        string[] all = [Arena.Player.TargetString, Guest, "m:900", "m:901"];
        void Settle()
        {
            // Who enters a cell does not see the monsters that lie dead in it.
            Run.Until(() => all.All(who => dead.Contains(who) || It(who) is { IsDressing: false } it && it.animation.IsAlive()),
                "everybody's looks");
            Run.Frames(250);
        }
        Settle();
        foreach (string who in all) health[who] = It(who).MaxHP;
        var whole = all.ToDictionary(static who => who, static who => Parts(It(who)));

        for (int step = 0; step < 200; step++)
        {
            string who = all[random.Next(all.Length)];
            switch (random.Next(10))
            {
                case < 4: Strike(who, all[random.Next(all.Length)]); break;
                case 4 when dead.Count > 0: Wake(dead.ElementAt(random.Next(dead.Count))); break;
                case 5 when who[0] == 'p' && IsThere(who): Shape(who); break;
                case 6 when It(who) is Player { IsSpawned: true } player: Say($"clothes {who}", player.createAvatar); break;
                case 7 when Once(2) && !dead.Contains(Guest): MoveGuest(); break;         // nobody goes anywhere dead
                case 8 when who[0] == 'p' && IsThere(who): Rest(who); break;
                case 9: Recover(who); break;
                case 7 when IsThere(all[0]):
                    Say("cell",
                        () => new ResponseCellJoin { Frame = "Enter", Pad = "Spawn",
                            entities = [.. all.Skip(1).Where(other => other != Guest || isGuestHere).Select(State)] }.Execute());
                    break;
            }
            Run.Frames(Once(3) ? random.Next(25) : random.Next(4));
        }
        if (!isGuestHere) MoveGuest();
        foreach (string who in shaped.ToArray()) Shape(who);
        Settle();
        foreach (string who in all)
            Expect(dead.Contains(who) == (It(who).currentState == Entity.State.Dead), $"{who} is {It(who).currentState}");
        Expect(dead.Contains(all[0]) == (Scenes.Find("UIRespawn(Clone)") != null), "the way back to life");
        foreach (string who in dead.ToArray()) Wake(who);
        Settle();
        foreach (string who in all)
        {
            var it = It(who);
            Expect((it.HP, it.damageTickets) == (health[who], 0),
                $"{who} has {it.HP} of {health[who]}, and {it.damageTickets} hits to come");
            Expect(it.RP == energy.GetValueOrDefault(who, it.RP), $"{who} has the energy {it.RP} of {energy.GetValueOrDefault(who)}");
            Expect(dazed.Contains(who) || !it.HasAura("Dazed"), $"{who} is still dazed");
            Expect(it.eGO!.IsActiveInScene && Math.Abs(Parts(it) - whole[who]) < 4, $"{who} shows {Parts(it)} parts of {whole[who]}");
        }
        Expect(Scenes.Find("HUDCanvas")!.Transform.Children.All(static text => text.Object.Get<BattleTextBouncer>() == null),
            "a number is left");
    }

    void Expect(bool condition, string what) => Assert.True(condition, $"{what}\n{string.Join('\n', told)}");

    void Strike(string who, string target)
    {
        if (who[0] == target[0] || !IsThere(who) || !IsThere(target)) return;
        var steps = new List<string>();
        for (int hits = random.Next(1, 4); hits > 0 && health[target] > 0; hits--)
        {
            int damage = random.Next(4) switch { 0 => 0, 1 => -random.Next(60), _ => random.Next(60) };
            health[target] = Math.Clamp(health[target] - damage, 0, It(target).MaxHP);
            steps.Add(Arena.DamageNode(target, damage, health[target]));
        }
        steps.Add($"{{'Name':'Resource','Amount':{energy[who] = random.Next(100)}}}");
        if (Once(2) && dazed.Add(target)) steps.Add($"{{'Name':'Aura','AuraName':'Dazed','Targets':['{target}'],'Hide':false}}");
        if (!Once(4)) steps.Add("{'Name':'PlayerAnimation','Animation':'Attack1'}");
        if (Once(3))
            steps.Add($"{{'Name':'SpellAnimation','FX':'{(Once(2) ? "Projectile" : "Homing")}','SpellGraphic':'Spark','Animation':'Cast1','targets':['{target}'],'target':'{target}'}}");
        Say($"{who} hits {target}: {health[target]}", () =>
        {
            Arena.Say($"[{string.Join(',', steps)}]", who[0] == 'p' ? 1 : -1, NodeStatusCode.Success, who);
            if (health[target] > 0) return;
            dead.Add(target);
            dazed.Remove(target);
            shaped.Remove(target);
            bool isFirst = Once(2);
            if (isFirst) Tell();
            new MonDeath { targetString = target, HP = 0, efbTargetString = who }.Execute();
            if (!isFirst) Tell();
        });
        void Tell()
        {
            if (It(target) is Player fallen) new ResponsePlayerDeath { userID = fallen.ID }.Execute();
        }
    }

    void Wake(string who)
    {
        dead.Remove(who);
        int full = health[who] = It(who).MaxHP;
        if (It(who) is Player) energy[who] = It(who).ResourceStart;
        Say($"{who} wakes", () =>
        {
            if (It(who) is Monster monster) new ResponseRespawnMon { monID = monster.ID, monMapID = monster.monMapID }.Execute();
            else new ResponseResPlayer { unm = It(who).Name, HP = full, MaxHP = full }.Execute();
        });
    }

    void Rest(string who)
    {
        (health[who], energy[who]) = (random.Next(1, It(who).MaxHP), random.Next(100));
        Say($"{who} rests: {health[who]}", () => new ResponseHPMP { unm = It(who).Name, HP = health[who], RP = energy[who] }.Execute());
    }

    void Recover(string who)
    {
        if (dazed.Remove(who))
            Say($"{who} recovers", () => new ResponseAuraChange { auraCmd = auraAction.Remove, nam = "Dazed", Target = who }.Execute());
    }

    void Shape(string who)
    {
        bool begins = shaped.Add(who) || !shaped.Remove(who);
        string shape = begins ? "'Bundle':{'ID':10,'Filename':'monsters/mirelets.ostrel3d','VersionContent':1},'Linkage':'Mirelet'"
            : "'detransform':true";
        Say($"{who} {(begins ? "becomes a puddle" : "is himself")}",
            () => Arena.Say($"[{{'Name':'MonTransform',{shape}}}]", -1, NodeStatusCode.Branch, who));
    }

    void MoveGuest()
    {
        isGuestHere = !isGuestHere;
        bool isShaped = shaped.Contains(Guest);
        Say($"the guest {(isGuestHere ? "comes" : "goes")}", () => new ResponseCellMove
        {
            unm = "Guest", Frame = isGuestHere ? "Enter" : "Lane", Pad = "Spawn", y = -12,
            monTransformBundle = isShaped ? Puddles : null, monTransformLinkage = isShaped ? "Mirelet" : null,
            monTransformScale = isShaped ? 1 : null,
        }.Execute());
    }

    cellEntityData State(string who) => new()
    {
        targetString = who, x = It(who).X, y = It(who).Y, HP = health[who], RP = energy.GetValueOrDefault(who),
        State = dead.Contains(who) ? Entity.State.Dead : Entity.State.Alive, monTransformBundle = shaped.Contains(who) ? Puddles : null,
        monTransformLinkage = shaped.Contains(who) ? "Mirelet" : null, monTransformScale = shaped.Contains(who) ? 1 : null,
    };
}
