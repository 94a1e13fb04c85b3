using System.Numerics;
using Everglow.Engine.Input;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Start;

/// <summary>A player who presses, clicks and types at random, on a server that loses messages or sends them twice.</summary>
public sealed class CarelessPlayerTests : IDisposable
{
    const int Deeds = 1000;

    static readonly string[] keys =
        "a d w s e i c l m o q f g p 1 2 3 4 5 6 tab enter escape space upArrow downArrow leftArrow rightArrow backspace".Split(' ');
    static readonly string[] lines =
    [
        "hello", "/p x", "/w wrenna hi", "/r ok", "/dance", "/die", "/join mumblewood", "/join tallowby", "/s", "/mondrops", "/goto tobin",
        "/report tobin"
    ];
    static readonly string[] troubles =
    [
        "lose=CellJoin", "late=AreaJoin", "twice=playerRes", "lose=getApop", "late=loadShop", "twice=AuraIcon", "lose=igai",
        "late=entityDeath", "twice=AreaAdd", "off=1", "off=1"
    ];

    readonly GameRun game = new();

    public void Dispose() => game.Dispose();

    // The errors that a test leaves in the log make it fail at its end.
    [Fact]
    public void Whatever_is_pressed_the_game_goes_on()
    {
        game.Enter();
        var random = new Random(7);
        string Any(string[] all) => all[random.Next(all.Length)];
        for (int i = 0; i < Deeds; i++)
        {
            int deed = random.Next(200);
            if (deed < 5) game.Trouble(Any(troubles));
            else if (deed < 25) FakeDevices.Type(Any(lines));
            else
            {
                string control = deed < 120 ? Any(keys) : "<Mouse>/leftButton";
                FakeDevices.Move(new Vector2(random.Next(1280), random.Next(720)));
                FakeDevices.Press(control);
                game.Frames(random.Next(1, 5));
                FakeDevices.Release(control);
            }
            game.Frames(random.Next(1, 12));
        }
        game.Trouble("off=1");
        game.Until(() => !UIManager.IsShown("Loader"), "the end of all journeys");
        Assert.Equal("Game", GameRun.State);
        Assert.NotNull(Area.currentArea);
        Assert.NotNull(Entity.mainPlayer);
    }
}
