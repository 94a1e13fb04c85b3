using Everglow.Engine.Input;
using Everglow.Entities;
using Everglow.Hud;
using Everglow.Input;

namespace Everglow.Client.Tests.Hud;

public sealed class OnePressTests : IDisposable
{
    readonly GameRun game = new();

    public void Dispose() => game.Dispose();

    void Escape()
    {
        FakeDevices.Press("escape");
        game.Frames(2);
        FakeDevices.Release("escape");
        game.Frames(2);
    }

    [Fact]
    public void Escape_closes_the_map_first_and_drops_the_target_only_when_pressed_again()
    {
        game.Enter();
        game.Until(() => InputManager.InputEnabled, "the way to be free");
        var player = Entity.mainPlayer!;
        game.Do(() => player.target = player);
        game.Do(() => UIMiniMenu.Instance!.OpenMap());
        game.Until(() => GameInput.Instance!.AnyWindowOpen(), "the map");
        game.Frames(5);
        Escape();
        Assert.False(GameInput.Instance!.AnyWindowOpen());
        Assert.Same(player, player.target);
        Escape();
        Assert.Null(player.target);
    }
}
