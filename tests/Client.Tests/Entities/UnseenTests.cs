using System.Numerics;
using Everglow.Core;
using Everglow.Engine.Physics;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Entities;

/// <summary>Servers tell most things only to those who are there, so the player misses what happens to others meanwhile.</summary>
public sealed class UnseenTests : OnBareServer
{
    string present = "";

    public UnseenTests()
    {
        server.Square = server.Square.Replace("\"bRed\":1", "\"bRed\":1,\"reactionType\":1");
        server.Answer("moveToCell",
            words => [$$"""{"Cmd":"CellJoin","Frame":"{{words[0]}}","Pad":"{{words[1]}}","entities":[{{present}}]}"""]);
        game.Enter();
    }

    static Monster Mirelet => Area.currentArea!.Monsters[2];

    void GoTo(string cell)
    {
        game.Do(() => Area.currentArea!.GoToCell(cell, "Spawn"));
        game.Until(() => Area.currentArea?.CurrentCell?.Object.Name == cell && Area.currentArea.CurrentCell.IsEveryoneLoaded
            && !UIManager.IsShown("Loader"), cell);
        game.Frames(20);
    }

    [Theory]
    [InlineData("""{"Cmd":"statusEffect","targetString":"m:2","status":1}""")]
    [InlineData("""{"Cmd":"statusEffect","targetString":"m:2","status":2}""")]
    [InlineData("""{"Cmd":"monWalk","monMapID":2,"x":12,"y":-9,"speed":20}""", """{"Cmd":"monLeash","monMapID":2}""")]
    [InlineData("""{"Cmd":"entityDeath","targetString":"m:2","HP":0}""")]
    public void A_monster_that_has_recovered_meanwhile_is_found_fighting(params string[] before)
    {
        TellAndWait(before);
        GoTo("Lane");
        present = """{"targetString":"m:2","x":8,"y":-10,"HP":50,"State":2}""";
        GoTo("Enter");
        Assert.Equal((Entity.State.Combat, 50), (Mirelet.currentState, Mirelet.HP));
        Assert.Equal((false, false, false), (Mirelet.isStunned, Mirelet.isRooted, Mirelet.isLeashing));
        Assert.True(Mirelet.IsSpawned);
        Assert.True(Vector2.Distance(new(8, -10), Mirelet.getPosition()) < 0.1f, $"{Mirelet.getPosition()}");

        // It gives up, and returns to its post.
        TellAndWait("""{"Cmd":"monLeash","monMapID":2}""");
        game.Frames(100);
        Assert.True(Vector2.Distance(new(4, -9), Mirelet.getPosition()) < 0.1f, $"{Mirelet.getPosition()}");
    }

    [Theory]
    [InlineData(false, "Die1")]
    [InlineData(true, "Die")]
    public void A_monster_that_was_dead_before_lies_in_nobodys_way_until_it_rises(bool isPerson, string death)
    {
        TellAndWait("""{"Cmd":"entityDeath","targetString":"m:2","HP":0}""");
        game.Frames(200);
        GoTo("Lane");
        if (isPerson)
            game.Do(static () => (Mirelet.equips, Mirelet.customization) = (new(Entity.mainPlayer!.equips!), Entity.mainPlayer.customization));
        present = """{"targetString":"m:2","x":4,"y":-9}""";
        GoTo("Enter");
        Collider? Found() => Colliders.At(Mirelet.eGO!.Transform.WorldPosition.AsVector2() + Vector2.UnitY, Layers.Mask("Entities"));
        game.Until(() => Mirelet.animation?.IsAnimationPlaying(death) == true, "the dead monster");
        game.Frames(200);
        Assert.True(Mirelet.eGO!.IsActiveInScene);
        Assert.Null(Found());
        TellAndWait("""{"Cmd":"RespawnMon","monMapID":2,"monID":101}""");
        Assert.True(Mirelet.animation!.IsAnimationPlaying("Idle"));
        Assert.NotNull(Found());
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(8)]
    public void A_monster_that_gives_up_just_when_the_cell_is_entered_can_be_fought(int framesLater)
    {
        game.Do(() =>
        {
            new ResponseCellJoin
            {
                Frame = "Enter",
                Pad = "Spawn",
                entities = [new() { targetString = "m:2", x = 8, y = -10, HP = 50, State = Entity.State.Alive }],
            }.Execute();
            if (framesLater == 0) new ResponseMonsterLeash { monMapID = 2 }.Execute();
        });
        game.Frames(framesLater);
        if (framesLater > 0) game.Do(() => new ResponseMonsterLeash { monMapID = 2 }.Execute());
        game.Until(() => Mirelet.IsSpawned, "the monster");
        game.Frames(100);
        Assert.False(Mirelet.isLeashing);
        Assert.True(Vector2.Distance(new(4, -9), Mirelet.getPosition()) < 0.1f, $"{Mirelet.getPosition()}");
    }

    [Theory]
    [InlineData("""{"Cmd":"statusEffect","targetString":"p:7","status":1}""")]
    [InlineData("""{"Cmd":"ChangeState","unm":"Marla"}""")]
    public void A_player_who_has_recovered_meanwhile_is_found_fighting(string before)
    {
        TellAndWait(BareServer.Guest(7, "Marla", -2, -12));
        TellAndWait(before);
        GoTo("Lane");
        present = """{"targetString":"p:7","x":-3,"y":-12,"HP":50,"State":2}""";
        GoTo("Enter");
        var marla = Entity.getPlayer(7)!;
        Assert.Equal((Entity.State.Combat, false), (marla.currentState, marla.isStunned));
        game.Until(() => marla.animation.IsAlive() && !marla.IsDressing, "her clothes");
        TellAndWait("""{"Cmd":"movement","PlayerID":7,"position":{"x":-3,"y":-12},"direction":{"x":1}}""");
        game.Frames(10);
        Assert.True(marla.getPosition().X > -1.5f, $"{marla.getPosition()}");
    }

    [Fact]
    public void A_player_who_signs_in_again_before_the_old_connection_has_ended_is_shown_once()
    {
        TellAndWait(BareServer.Guest(7, "Marla", -2, -12));
        TellAndWait(BareServer.Guest(12, "Marla", -2, -12));
        TellAndWait("""{"Cmd":"AreaRemove","uid":7}""");
        Assert.Equal(12, Entity.getPlayer("Marla")?.ID);
        Assert.Equal("p:12", Entity.getPlayer(12)?.TargetString);
        Assert.Null(Entity.getPlayer(7));
        Assert.Single(Area.currentArea!.allEntities, static it => it.Name == "Marla");
        // Her number belongs to somebody else now.
        TellAndWait(BareServer.Guest(12, "Pim", 2, -12));
        Assert.Null(Entity.getPlayer("Marla"));
        Assert.Single(Area.currentArea!.allEntities, static it => it is Player { isMainPlayer: false });
        Assert.Single(Landmarks.Entities.Transform.Children, static it => it.Object.Name == "p:12");
        TellAndWait("""{"Cmd":"AreaRemove","uid":12}""");
        Assert.Null(Entity.getPlayer(12));
        Assert.Empty(Area.currentArea.Newcomers);          // each would hold his whole figure
    }
}
