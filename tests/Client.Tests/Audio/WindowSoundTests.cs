using Everglow.Audio;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Hud;

namespace Everglow.Client.Tests.Audio;

/// <summary>The windows of the running game.</summary>
public sealed class WindowSoundTests : IDisposable
{
    readonly GameRun game = new();

    public void Dispose() => game.Dispose();

    /// <summary>The visible controls, and whether each has a sound.</summary>
    static List<(string Path, bool Sounds)> Controls(SceneObject below)
    {
        var controls = new List<Control>();
        below.GetAllBelow(controls);
        return [.. controls.Where(UIButtonSoundGroup.Clicks)
            .Select(it => (it.Object.Path, it.Object.Get<UIButtonSound>() is { soundOverride: not " " }))];
    }

    static void AssertSounds(SceneObject? below, bool sounds)
    {
        var controls = Controls(below!);
        Assert.NotEmpty(controls);
        Assert.DoesNotContain(controls, it => it.Sounds != sounds);
    }

    [Fact]
    public void Every_visible_button_clicks_and_the_tools_for_staff_are_silent()
    {
        game.Until(() => Scenes.Find("UILogin(Clone)") != null, "the login");
        AssertSounds(Scenes.Find("UILogin(Clone)"), true);
        game.Enter();
        AssertSounds(Scenes.Find("HUDCanvas"), true);
        var windows = UIWindowManager.instance!;
        Action[] open =
        [
            windows.ShowOptions, windows.ShowMap, windows.ShowQuest, windows.ShowHero, windows.ShowNewCharacterScreen,
            () => windows.ShowInventory()
        ];
        foreach (var show in open)
        {
            game.Do(show);
            game.Frames(3);
        }
        AssertSounds(Scenes.Find("WindowList"), true);
        AssertSounds(windows.newCharacterScreenInstance, true);
        foreach (string tool in (string[])["DevConsole", "MapEditor", "SkillForge", "MachineEdit", "NPCEditor/NPCEditor"])
        {
            SceneObject? made = null;
            game.Do(() => made = Library.Load<Template>("UI/" + tool)!.Instantiate(Scenes.Find("WindowList/SafeArea")!.Transform));
            AssertSounds(made, false);
            made!.DestroyNow();
        }
    }
}
