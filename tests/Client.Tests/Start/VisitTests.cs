using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Start;

/// <summary>Entering and leaving the game, again and again.</summary>
public sealed class VisitTests : IDisposable
{
    readonly GameRun game = new();

    public void Dispose() => game.Dispose();

    static int CountObjects()
    {
        var all = new List<Transform>();
        Scenes.All(all, true);
        return all.Count;
    }

    [Fact]
    public void Many_visits_leak_nothing()
    {
        int objects = 0;
        var memory = new List<long>();
        var others = Memories.OfEntities();         // from tests that never sign out
        for (int round = 0; round < 14; round++)
        {
            game.Enter();
            Assert.Equal("Rowan", Entity.mainPlayer!.Name);
            Assert.Equal(20, Entity.myPlayerData.Info!.Gold);
            Game.Instance!.Logout();
            game.Until(() => GameRun.State == "Login", "the way out");
            game.Frames(30);

            Assert.Null(Entity.mainPlayer);
            Assert.Empty(Entity.playersByID);
            Assert.Empty(ZOffset.Entities);
            Assert.Equal(0, CompositedAtlas.Count);
            memory.Add(GC.GetTotalMemory(true));
            // By now there is a player for every kind of sound.
            if (round == 1) objects = CountObjects();
        }
        game.Until(() => CountObjects() <= objects, "the end of what the visits have brought");
        Assert.DoesNotContain(Memories.OfEntities(), one => !others.ContainsKey(one.Key));
        // The first visits fill caches. The practice server runs in this process too, and its buffers vary.
        Assert.InRange(memory[11..].Min() - memory[8..11].Min(), long.MinValue, 8 << 20);
        Assert.Empty(game.TakeErrors());
    }

    [Fact]
    public void A_hero_who_has_learned_how_to_eat_is_not_told_again_on_his_next_visit()
    {
        Assert.True(IsToldHowToEat("Rowan"));
        Assert.False(IsToldHowToEat("Rowan"));
        Assert.True(IsToldHowToEat("Wren"));

        bool IsToldHowToEat(string name)
        {
            game.Enter(name);
            game.Do(static () => Entity.mainPlayer!.HP = Entity.mainPlayer.MaxHP / 4);
            game.Frames(5);
            bool isTold = ChatLines.All.Any(static line => line.Contains("Small Soup helps"));
            Game.Instance!.Logout();
            game.Until(() => GameRun.State == "Login", "the way out");
            return isTold;
        }
    }

    [Fact]
    public void The_first_reason_of_a_disconnection_is_shown_once_and_a_kick_overrides_it()
    {
        game.Enter();
        Game.HandleDisconnect("The line broke.", false);
        Game.HandleDisconnect("The line broke again.", false);
        Game.HandleDisconnect("Time for tea.", true);
        game.Until(() => GameRun.State == "Login" && Scenes.First<UIMessageBox>() != null, "the reason");
        Assert.Equal("Time for tea.", UIMessageBox.instance!.TextMessage.Text);
        Assert.Null(Game.PendingDisconnectReason);
    }
}
