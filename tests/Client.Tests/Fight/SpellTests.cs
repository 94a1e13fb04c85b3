using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Fight;

/// <summary>Projectiles, and tiles on the ground: the result of each is reported once.</summary>
public sealed class SpellTests : IDisposable
{
    readonly Arena arena = new();
    readonly Monster other;

    public SpellTests()
    {
        Monster? second = null;
        arena.Run.Do(() => second = Arena.Put(901, 9));
        other = second!;
        arena.Run.Until(() => other.animation != null && other.FootprintRing != null, "the second monster");
        // The shared effects load with their first use.
        arena.Run.Until(() => ParticlesManager.Instance!.GetParticle("Spark") != null, "the effects that all share");
        arena.Run.Do(static () => Player.currentState = Entity.State.Combat);
    }

    public void Dispose() => arena.Dispose();

    Monster Foe => arena.Foe;
    static Player Player => Arena.Player;

    void Chain(string graphic) =>
        arena.Attack($"[{{'Name':'Damage','Targets':['m:901','m:900'],'DamageTypes':[0,0],'Damages':[20,30],'TargetHPs':[80,70]}}," +
        $"{{'Name':'SpellAnimation','FX':'Projectile','SpellGraphic':'{graphic}','Animation':'Cast1','targets':['m:901','m:900'],'Chain':true,'ProjSpeed':12,'impactId':7}}]");

    [Fact]
    public void A_chain_projectile_flies_from_the_nearest_target_to_the_next()
    {
        Chain("Spark");
        arena.Run.Until(() => Foe.HP == 70, "the first hit");
        Assert.Equal((100, 1), (other.HP, other.damageTickets));
        Assert.DoesNotContain(arena.Sent, static line => line.Contains("\"gimp\""));
        arena.Run.Until(() => other.HP == 80, "the second hit");
        Assert.Equal((0, 0), (Foe.damageTickets, other.damageTickets));
        Assert.Single(arena.Sent, static line => line.Contains("\"gimp\"") && line.Contains("[\"7\",\"m:901\"]"));
    }

    [Theory, InlineData("Spark"), InlineData("Nonsense")]
    public void A_projectile_that_never_lands_counts_as_a_hit(string graphic)
    {
        Chain(graphic);
        if (graphic == "Spark")
        {
            arena.Run.Until(static () => Scenes.First<Projectile>() != null, "the flight");
            arena.Run.Do(static () => Scenes.First<Projectile>()!.Object.Destroy());
        }
        arena.Run.Until(() => Foe.HP == 70 && other.HP == 80, "both numbers");
        Assert.Equal((0, 0), (Foe.damageTickets, other.damageTickets));
        Assert.Single(arena.Sent, static line => line.Contains("\"gimp\"") && line.Contains("[\"7\",\"m:901\"]"));
    }

    [Fact]
    public void A_projectile_leaves_from_the_hand_if_the_figure_lacks_its_starting_point()
    {
        arena.Attack($"[{Arena.DamageNode("m:900", 1, 99)},{{'Name':'SpellAnimation','FX':'Projectile','SpellGraphic':'Spark','Animation':'Cast1','AttachInit':'Elbow','targets':['m:900'],'ProjSpeed':5}}]");
        arena.Run.Until(static () => Scenes.First<Projectile>() != null, "the flight");
        float hand = Player.eGO!.FindDeep("CastAttach")!.Transform.WorldPosition.Y;
        Assert.Equal(hand, Scenes.First<Projectile>()!.Transform.WorldPosition.Y, 0.5f);
    }

    [Fact]
    public void A_spell_that_appears_on_its_target_reports_no_landing()
    {
        arena.Attack($"[{Arena.DamageNode("m:900", 1, 99)},{{'Name':'SpellAnimation','FX':'Wrapper','SpellGraphic':'Spark','Animation':'Cast1','targets':['m:900'],'impactId':7}}]");
        arena.Run.Until(() => Foe.HP == 99, "the number");
        Assert.DoesNotContain(arena.Sent, static line => line.Contains("\"gimp\""));
    }

    [Fact]
    public void An_effect_in_a_zone_plays_to_its_end_however_soon_the_next_one_comes()
    {
        arena.Run.Until(static () => ParticlesManager.Instance!.GetParticle("Sweep", Player) != null, "the effects of the class");
        arena.Attack("[{'Name':'PlayerHitStream','Width':4,'Height':4,'Duration':300,'Interval':100,'VFX':'Sweep','Loop':true}]");
        SceneObject? Effect() => Game.getEntityContainer().Find("Sweep(Clone)");
        arena.Run.Until(() => Effect() != null, "an effect");
        var first = Effect()!;
        var leaves = first.Find("Leaves")!.Get<ParticleSystem>()!;
        int most = 0, last = 0;
        for (; first.IsAlive(); arena.Run.Frames(1)) most = Math.Max(most, last = leaves.Count);
        Assert.InRange(most, 5, 6);
        Assert.Equal(0, last);

        // In the next cell nothing is left of them.
        arena.Attack("[{'Name':'PlayerHitStream','Width':4,'Height':4,'Duration':300,'Interval':100,'VFX':'Sweep','Loop':true}]");
        arena.Run.Until(() => Effect() != null, "another effect");
        arena.Run.Do(Area.changingMaps.Raise);
        Assert.Null(Effect());
    }

    void Question(string request) =>
        arena.Run.Do(() =>
            new ResponseMonReq { TargetString = "m:900", ReqTS = 1, Response = JObject.Parse(request.Replace('\'', '"')) }.Execute());

    [Theory, InlineData(false), InlineData(true)]
    public void A_player_who_steps_off_a_tile_in_time_is_not_hit(bool escapes)
    {
        Question("{'Name':'HitTiles','Shape':'Circle','Speed':0.6,'ScaleX':1.5,'ScaleY':1}");
        arena.Run.Frames(10);
        if (escapes) arena.Run.Do(() => Player.setLocalPosition(Player.getPosition().X - 8, Player.getPosition().Y));
        arena.Run.Until(() => arena.Sent.Exists(static line => line.Contains("\"gmah\"")), "the report");
        Assert.Contains(arena.Sent, line => line.Contains(escapes ? "[\"m:900\",\"HitTiles\",\"1\"]" : "[\"m:900\",\"HitTiles\"]"));
        arena.Run.Frames(2);
        Assert.Null(Scenes.Find("SingleTile"));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void What_a_monster_has_begun_on_the_ground_ends_when_it_can_no_longer_fight(bool dies)
    {
        arena.Run.Until(static () => ParticlesManager.Instance!.GetParticle("Contact") != null, "the effects that all share");
        Question("{'Name':'TileWave','Speed':9}");
        arena.Attack("[{'Name':'HitStream','Time':0,'Duration':60000,'PosX':0,'PosY':0,'Speed':0.1,'ScaleX':1,'ScaleY':1,'VFX':'Contact'}]",
            -1, NodeStatusCode.Branch, "m:900", false);
        SceneObject?[] Parts() => [Scenes.Find("WaveTile"), Scenes.Find("HotTile"), Scenes.Find("Contact(Clone)")];
        arena.Run.Until(() => !Parts().Contains(null), "the rings and the fire");
        arena.Run.Do(() =>
        {
            if (dies) Foe.currentState = Entity.State.Dead;
            else new StatusEffect { targetString = "m:900", status = StatusEffects.Stun }.Execute();
        });
        arena.Run.Frames(2);
        Assert.All(Parts(), Assert.Null);
    }

    [Fact]
    public void No_circles_stay_on_the_ground_when_their_monster_has_gone_home()
    {
        arena.Attack("[{'Name':'GroundBurst','Id':5,'Delay':1800,'ScaleX':1,'ScaleY':1,'Spots':[0,-8]}]", -1, caster: "m:900");
        arena.Run.Frames(2);
        Assert.NotNull(Scenes.First<GroundBurst>());
        arena.Run.Do(static () => new ResponseMtls { monMapID = 900, HP = 100 }.Execute());
        arena.Run.Frames(2);
        Assert.Null(Scenes.First<GroundBurst>());
    }

    [Fact]
    public void A_monster_of_a_move_tile_runs_about_on_the_ground_and_returns()
    {
        var start = Foe.getPosition();
        float farthest = 0;
        Question("{'Name':'TileMove','Speed':60,'CastAnimation':'Castcharge'}");
        arena.Run.Until(() =>
        {
            farthest = MathF.Max(farthest, MathF.Abs(Foe.getPosition().X - start.X));
            Assert.True(FreeGround.CanStand(Foe.eGO!.Transform.WorldPosition.AsVector2(), null, 0));
            return Scenes.Find("MoveTile") == null;
        }, "the end of the run");
        Assert.InRange(farthest, 12, 14);
        Assert.Equal(start.X, Foe.getPosition().X, 0.1f);
    }

    [Fact]
    public void A_monsters_projectile_may_end_in_the_frame_in_which_it_starts()
    {
        arena.Run.Do(() =>
        {
            Arena.Say("[{'Name':'MonsterProjectile','Speed':2,'MaxDistance':50,'Width':1,'Height':1,'Projectiles':[{'id':5,'x':0,'y':-8,'dx':1,'dy':0}]}]", -1, NodeStatusCode.Header, "m:900");
            Arena.Say("[{'Name':'ProjectileEnd','Id':5}]", -1, NodeStatusCode.Header, "m:900");
        });
        arena.Run.Frames(3);
        Assert.Null(Scenes.First<MonsterBolt>());
    }

    [Fact]
    public void The_magic_of_a_friend_has_the_colour_of_his_class()
    {
        var friend = Entity.AllPlayers()
            .First(static it => it.inSameFrame() && it.classBundle?.Filename is { } file && file != Arena.Player.classBundle!.Filename);
        arena.Run.Until(() => friend.isClassBundleReady && Arena.Player.isClassBundleReady, "the effects of both classes");
        object? Of(Entity who) => ParticlesManager.Instance!.GetParticle("Gather", who);
        Assert.NotNull(Of(friend));
        Assert.NotSame(Of(Arena.Player), Of(friend));
    }
}
