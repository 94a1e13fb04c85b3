using Everglow.Entities;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Core;

/// <summary>Messages of the game server, as the player sees their effect.</summary>
public sealed class GameServerTests : IDisposable
{
    readonly GameRun game = new();

    public void Dispose() => game.Dispose();

    void Say(string message, int times = 1) => game.Trouble($"times={times}&send=" + Uri.EscapeDataString(message));

    [Fact]
    public void Broken_records_do_not_keep_the_player_out_of_the_game()
    {
        game.Expect("left out", "names no file", "has no such template");
        game.Trouble("change=" + Uri.EscapeDataString("""
            {
                "AreaJoin": {
                    "monBranch": [null, {"Bundle":{"Name":null,"FileName":null}}, {"Level":"word"}, {"Level":2.5}, {"reactionType":"odd"}, {"Name":null,"strFrame":null}, {"x":1e39}],
                    "uoBranch": [null, {"Name":null}, {"Name":"Eve","uid":-1,"eqp":{"Armor":{}}}],
                    "QuestIDs": ["x"], "DisplayName": null
                },
                "initPlayer": {
                    "user": {"intLevel":"word","intState":"word","eqp":{"Weapon":7}}, "playerInfo": {"Gold":"word","PL":[1]},
                    "items": [{"ID":"word"}, null, {"ItemType":"teapot"}], "friends": [7, null, {"Name":null}], "commands": [null, 7, {}]
                }
            }
            """));
        game.Enter();
        Assert.Equal(("Rowan", 0), (Entity.mainPlayer!.Name, Entity.mainPlayer.Level));
        Assert.NotEmpty(Area.currentArea!.Monsters);
        Assert.DoesNotContain(Area.currentArea.Monsters.Values, monster => monster.Level == 0);
    }

    [Fact]
    public void Experience_is_shown_at_once_and_a_flood_of_messages_does_not_stop_the_game()
    {
        game.Enter();
        Say("""{"Cmd":"requestFriend","unm":"Eve"}""", 40000);
        int frames = game.Host.Clock.Frame;
        Say("""{"Cmd":"addGoldXP","ExpTotal":4321}""");
        game.Until(() => Entity.myPlayerData.Info?.Exp == 4321, "the experience");
        Assert.InRange(game.Host.Clock.Frame - frames, 4, int.MaxValue);
        Assert.NotNull(UIConfirmation.instance);

        Say("""{"Cmd":"rNotify","msg":"((3000000:word ))"}""");
        game.Until(() => UINotify.messageText?.Text.StartsWith("word") == true, "the notice");
        Assert.InRange(UINotify.messageText!.Text.Length, 100, 1000);
    }
}
