using Everglow.Core;
using Everglow.Engine.Input;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Forge;
using Everglow.Hud;
using Everglow.Ui;

namespace Everglow.Client.Tests.Forge;

/// <summary>The window of the skill forge in the real game.</summary>
public sealed class SkillForgeTests : IDisposable
{
    readonly GameRun run = new();

    public void Dispose() => run.Dispose();

    [Fact]
    public void Only_developers_see_the_forge_and_no_key_reaches_the_game_below_it()
    {
        run.Enter("StaffMira");
        var hero = Entity.mainPlayer!;
        int access = hero.AccessLevel;
        hero.AccessLevel = Access.Senior;
        run.Do(static () => UIMiniMenu.Instance!.ToggleSkillForge());
        Assert.Null(GameWindows.Find<SkillForge>());

        hero.AccessLevel = access;
        run.Do(static () => UIMiniMenu.Instance!.ToggleSkillForge());
        var forge = GameWindows.Find<SkillForge>()!;
        foreach (string key in (string[])["i", "c", "m", "o", "escape", "x", "enter"])
        {
            FakeDevices.Press("<Keyboard>/" + key);
            run.Frames(2);
            FakeDevices.Release("<Keyboard>/" + key);
            run.Frames(2);
        }
        Assert.Equal((true, 1), (forge.IsRunning, Landmarks.WindowArea!.Transform.Children.Count(static it => it.Object.Get<UIWindow>() != null)));

        run.Do(static () => GameWindows.CloseAll());
        Assert.False(forge.IsRunning);
        run.Do(static () => UIMiniMenu.Instance!.ToggleSkillForge());
        Assert.Same(forge, GameWindows.Find<SkillForge>());
        Assert.True(forge.IsRunning);
    }
}
