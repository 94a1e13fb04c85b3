using Everglow.Core;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Hud;
using Everglow.World;

namespace Everglow.Client.Tests.Tools;

/// <summary>What staff read about the place and those in it.</summary>
public sealed class DevModeTests : OnBareServer
{
    public DevModeTests()
    {
        server.Arrival = server.Arrival.Replace("\"charid\"", "\"intAccessLevel\":100,\"charid\"");
        game.Enter();
    }

    [Fact]
    public void A_line_counts_the_players_and_names_the_place()
    {
        string Line() => Scenes.First<DevMapText>()!.textBox.Text;
        Assert.Equal("1 player in <color=#FFE200>Tallowby-1</color>", Line());
        TellAndWait(BareServer.Guest(6, "Marla", 0, -9));
        game.Do(() => DevMode.Switch(true));
        Assert.Equal("2 players in <color=#FFE200>Tallowby-1 (Enter)</color>"
            + " <color=#FFBE00>Map ID 1</color> <color=#FF9400>BID 1</color>", Line());
    }

    [Fact]
    public void Who_is_no_longer_staff_no_longer_sees_any_of_it()
    {
        game.Do(() => DevMode.Switch(true));
        game.Do(static () => Entity.mainPlayer!.AccessLevel = Access.Everyone);
        Assert.False(DevMode.IsOn);
    }

    [Fact]
    public void The_details_of_the_target_lie_in_front_of_all_others()
    {
        game.Do(() => DevMode.Switch(true));
        var (keeper, mirelet) = (Area.currentArea!.Monsters[1], Area.currentArea.Monsters[2]);
        int Place(Monster it) => it.nameTag!.Transform.Index;
        int last = Math.Max(Place(keeper), Place(mirelet));
        foreach (var target in (Monster[])[keeper, mirelet, keeper])
        {
            game.Do(() => Entity.mainPlayer!.target = target);
            game.Frames(2);
            Assert.True(Place(target) >= last && Place(target) > Place(target == keeper ? mirelet : keeper));
        }
    }
}
