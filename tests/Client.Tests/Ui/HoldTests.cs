using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Physics;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Hud;
using Everglow.Input;
using Everglow.Machines;
using Everglow.Social;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Ui;

/// <summary>What covers the game, and what the player has of it meanwhile.</summary>
public sealed class HoldTests : IDisposable
{
    sealed class Holder : Component;

    readonly GameRun run = new();

    public HoldTests() => run.Enter();
    public void Dispose() => run.Dispose();

    static string Free => string.Join(' ', new[]
    {
        InputManager.InputEnabled ? "keys" : "", Scenes.Find("MiniMenu") != null ? "hud" : "",
        UIChat.Instance!.guts.IsActiveInScene ? "chat" : "",
        (Camera.Main!.Mask & 1u << 9) != 0 ? "people" : "",
    }.Where(static it => it != ""));

    /// <summary>Presses a key for a moment.</summary>
    void Key(string key)
    {
        FakeDevices.Press(key);
        run.Frames(2);
        FakeDevices.Release(key);
        run.Frames(2);
    }

    [Fact]
    public void Whoever_ends_gives_back_only_what_nobody_else_holds()
    {
        foreach (var (way, end) in ((string, Action<Holder>)[])
        [
            ("by itself", static it => it.Hold(Held.Nothing)),
            ("disabled", static it => it.Enabled = false),
            ("switched off", static it => it.Object.IsActive = false),
            ("destroyed", static it => it.Object.DestroyNow()),
        ])
        {
            Holder photo = new SceneObject("photo").Add<Holder>(), film = new SceneObject("film").Add<Holder>();
            run.Do(() => photo.Hold(Held.Screen | Held.People));
            Assert.Equal((way, ""), (way, Free));
            run.Do(() => film.Hold(Held.Screen));
            run.Do(() => end(photo));
            run.Do(static () => GameWindows.CloseAll());
            Assert.Equal((way, "people"), (way, Free));
            run.Do(() => photo.OrNull()?.Hold(Held.Nothing));
            run.Do(() => end(film));
            Assert.Equal((way, "keys hud chat people"), (way, Free));
        }
    }

    [Fact]
    public void What_closes_during_a_journey_does_not_let_the_player_walk_or_open_windows()
    {
        foreach (var (what, open, close) in ((string, Action, Action)[])
        [
            ("a report", static () => UIReportPlayerPopup.OpenReportPanel("Tobin"), static () => GameWindows.Close<UIReportPlayerPopup>()),
            ("a quest", static () => UIQuestDetail.Open(Quests.Get(1)!, QuestMode.Log), static () => GameWindows.Close<UIQuestDetail>()),
        ])
        {
            run.Do(open);
            run.Trouble("lose=CellJoin");
            run.Do(static () => Area.setupMap(Area.areaData!));
            run.Do(close);
            run.Frames(2);
            Assert.Equal((what, false), (what, InputManager.InputEnabled));
            Key("o");
            Assert.Null(UIWindowManager.instance!.OptionsInstance);
            run.Trouble("off");
            run.Until(static () => InputManager.InputEnabled, "the arrival");
        }
    }

    [Fact]
    public void What_lies_underfoot_waits_until_nobody_holds_the_game()
    {
        foreach (var (what, add) in ((string, Action<SceneObject, string>)[])
        [
            ("a pad", static (it, text) => it.Add<MapMessagePad>().message = text),
            ("a machine", static (it, text) =>
            {
                var machine = it.Add<MapMachine>();
                machine.InteractType = MapMachine.MapMachineInteractableType.OnWalkEnter;
                machine.Actions = [new() { ActionType = MapMachineActionType.Notify, Message = text }];
            }),
        ])
        {
            var talk = new SceneObject("talk").Add<Holder>();
            run.Do(() =>
            {
                talk.Hold(Held.Keys);
                var ground = new SceneObject(what, Area.currentArea!.CurrentCell!.Transform) { IsActive = false };
                ground.Transform.WorldPosition = Entity.mainPlayer!.eGO!.Transform.WorldPosition;
                var area = ground.Add<BoxCollider>();
                (area.Size, area.IsTrigger) = (new(4), true);
                add(ground, what);
                ground.IsActive = true;
            });
            run.Frames(10);
            Assert.NotEqual(what, UINotify.messageText?.Text);
            run.Do(() => talk.Object.Destroy());
            run.Frames(10);
            Assert.Equal(what, UINotify.messageText?.Text);
        }
    }

    [Fact]
    public void Enter_does_not_open_the_chat_over_a_film_and_a_line_begun_before_stays()
    {
        Key("enter");
        run.Do(static () => UIChat.Instance!.inputText.Text = "Wait for");
        run.Do(static () => Cutscenes.Play(1));
        run.Until(static () => CutscenePlayer.Instance is { Page: > 0 }, "the film");
        Key("enter");
        Assert.Equal((false, false), (InputManager.IsTextInputFocused, UIChat.Instance!.guts.IsActiveInScene));
        run.Do(Cutscenes.End);
        run.Frames(3);
        Assert.Equal((true, "Wait for"), (UIChat.Instance.guts.IsActiveInScene, UIChat.Instance.inputText.Text));
    }
}
