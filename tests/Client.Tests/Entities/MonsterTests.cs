using System.Numerics;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.World;
using Newtonsoft.Json;

namespace Everglow.Client.Tests.Entities;

/// <summary>Monsters walk where the server says, face the player and return to their post.</summary>
public sealed class MonsterTests : IDisposable
{
    readonly GameRun run = new();
    readonly Monster monster;

    public MonsterTests()
    {
        run.Enter();
        run.Do(() => Area.SendTransfer("mumblewood", "", "Enter", "Spawn"));
        run.Until(() => Area.currentArea is { mapName: "mumblewood", CurrentCell.IsEveryoneLoaded: true }, "the wood");
        run.Frames(10);
        // A monster that only the test moves.
        var branch =
            JsonConvert.DeserializeObject<Monbranch>(JsonConvert.SerializeObject(Area.areaData!.monBranch!.First(static it =>
                it.reactionType == Entity.ReactionType.Hostile)))!;
        (branch.MonMapID, branch.strFrame, branch.x, branch.y) = (500, "Enter", 0, -8);
        monster = Area.currentArea!.addNewMonster(branch);
        run.Do(monster.spawnMonster);
        run.Until(() => monster.IsSpawned && monster.animation?.walk != null, "the monster");
        run.Frames(5);
    }

    public void Dispose() => run.Dispose();

    bool LooksLeft => monster.eGO!.Transform.Scale.X < 0;
    bool Plays(string state) => monster.animation!.IsAnimationPlaying(state);
    Vector2 Feet => new(monster.GetFootprintLocalPosition().X, monster.GetFootprintLocalPosition().Y);

    [Fact]
    public void A_monster_walks_to_its_target_faces_the_player_and_runs_back_when_it_gives_up()
    {
        var post = monster.getPosition();
        run.Do(() => new ResponseMonsterWalk { monMapID = 500, x = 6, y = -10, speed = 8 }.Execute());
        run.Frames(10);
        Assert.True(Plays("Walk"));
        Assert.False(LooksLeft);
        run.Frames(60);
        Assert.True(Vector2.Distance(new(6, -10), Feet) < 0.1f, $"{Feet}");
        Assert.True(Plays("Idle"));
        Assert.True(LooksLeft);                    // the player stands far to the left
        run.Do(() => new ResponseMonsterLeash { monMapID = 500 }.Execute());
        Assert.True(monster.isLeashing);
        run.Frames(60);
        Assert.False(monster.isLeashing);
        Assert.True(Vector2.Distance(post, monster.getPosition()) < 0.1f);

        // One that comes back to life does not finish its former way.
        run.Do(() => new ResponseMonsterWalk { monMapID = 500, x = 6, y = -10, speed = 8 }.Execute());
        run.Do(() => new ResponseRespawnMon { monMapID = 500, monID = monster.ID, Frame = "Enter" }.Execute());
        run.Frames(60);
        Assert.True(Vector2.Distance(post, monster.getPosition()) < 0.1f);
    }

    Monster Appear(bool isPerson, float x = 0, float y = 0)
    {
        var branch = JsonConvert.DeserializeObject<Monbranch>(JsonConvert.SerializeObject(monster.data))!;
        (branch.MonMapID, branch.x, branch.y, branch.fx, branch.fy) = (501, 2, -8, x, y);
        if (isPerson) branch.equippedItems = new(Entity.mainPlayer!.equips!);
        run.Expect("HelmLoader");               // it has no hair, which is logged
        var other = Area.currentArea!.addNewMonster(branch);
        run.Do(other.spawnMonster);
        return other;
    }

    void Await(Monster other)
    {
        run.Until(() => other.IsSpawned && other.animation.IsAlive() && !other.IsDressing, "the other one");
        run.Frames(3);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_monster_that_walks_while_it_is_loaded_gets_there(bool isPerson)
    {
        var other = Appear(isPerson);
        run.Do(() => new ResponseMonsterWalk { monMapID = 501, x = 6, y = -10, speed = 40 }.Execute());
        Await(other);
        run.Frames(20);
        Assert.True(Vector2.Distance(new(6, -10), other.getPosition()) < 1, $"{other.getPosition()}");
    }

    [Theory]
    [InlineData(false, 3, -9)]
    [InlineData(true, 3, -9)]
    [InlineData(true, 0, 0)]                    // the server has not sent a position for the feet
    public void On_maps_with_geometry_the_feet_are_where_the_server_has_them(bool isPerson, float x, float y)
    {
        run.Do(() => new ResponseMapGeometry { hasGeometry = true }.Execute());
        var other = Appear(isPerson, x, y);
        Await(other);
        var feet = other.GetFootprintLocalPosition();
        Assert.True(Vector2.Distance(x == 0 ? new(2, -8) : new(x, y), new(feet.X, feet.Y)) < (x == 0 ? 1 : 0.1f), $"{feet}");
    }

    [Fact]
    public void A_stunned_monster_plays_its_stun_until_it_ends()
    {
        run.Do(() => new StatusEffect { targetString = "m:500", status = StatusEffects.Stun }.Execute());
        run.Frames(20);
        Assert.True(Plays("Stun"));
        run.Do(() => monster.isStunned = false);
        run.Frames(3);
        Assert.True(Plays("Idle"));
    }
}
