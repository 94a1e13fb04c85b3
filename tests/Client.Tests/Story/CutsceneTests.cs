using Everglow.Assets;
using Everglow.Audio;
using Everglow.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Story;

public sealed class CutsceneTests : IDisposable
{
    const string Story = """
        {"frames":[["SpawnBox{1}","CutToBlack"],
        ["Box{1|0|0|1|1|1|1|Marla|One|0|0|38|FFFFFFFF|FFFFFFFF|FFFFFFFF|000000FF|0|0|0}","Buttons{Left|Right||left|right||0|9|0|1||||0|0|0|}"],
        ["Label{left}","Box{1|0|0|1|1|1|1|Marla|Load FadeToBlack|0|0|38|FFFFFFFF|FFFFFFFF|FFFFFFFF|000000FF|0|0|0}"],["Redirect{end}"],
        ["Label{right}","Nonsense{7","Object{9|x}","Timer{0.5}"],["Redirect{round}"],["Label{round}","Redirect{round}","Redirect{round}"],
        ["Label{end}","Box{1|0|0|1|1|1|1||Bye|0|0|38|FFFFFFFF|FFFFFFFF|FFFFFFFF|000000FF|0|0|0}"]]}
        """;

    readonly GameRun run = new();
    readonly List<string> sent = [];
    readonly List<int> ended = [];

    public CutsceneTests()
    {
        run.Enter();
        run.Frames(30);
        Tellum.RawRequestSent.Add(sent.Add);
        Cutscenes.DialogEnd.Add(ended.Add);
    }

    public void Dispose()
    {
        Tellum.RawRequestSent.Remove(sent.Add);
        Cutscenes.DialogEnd.Remove(ended.Add);
        run.Dispose();
    }

    static CutscenePlayer Film => CutscenePlayer.Instance!;

    void Start(string text = Story, Action? then = null, int frames = 60)
    {
        run.Do(() => Templates.Make("Prefab/Cutscene", Game.Instance!.Transform)!.Get<CutscenePlayer>()!
            .StartCutscene(Dialogger_Data.Read(text)!, 7, false, then));
        run.Until(() => Film.Page > 0, "the first page");
        run.Frames(frames);
    }

    static List<Button> Choices()
    {
        var all = new List<Button>();
        Film.film.choices.Object.GetAllBelow(all);
        return all;
    }

    static string Text => Film.Object.GetBelow<Dialogger_BoxController>()!.text.Text;

    /// <summary>All that a cutscene changes.</summary>
    static string Screen() => $"""
        {Camera.Main!.Size} {Camera.Main.Mask} {InputManager.InputEnabled} {Game.IsCutsceneRunning} {Game.IsTalking} {Entity.mainPlayer!.isMovementBlocked}
        {string.Join(' ', Scenes.Find("HUDCanvas")!.Transform.Children.Select(static part => part.Object.IsActiveInScene))} {UIManager.IsAnyShown} {Cutscenes.IsPlaying}
        """;

    [Fact]
    public void Answers_lead_to_their_pages_and_a_broken_line_spoils_nothing()
    {
        Start();
        run.Do(() => Film.film.NextPage());
        Assert.Equal((1, "One", 2), (Film.Page, Text, Choices().Count));
        run.Do(() => Choices()[0].Click());
        Assert.Equal((2, "Load FadeToBlack", 0), (Film.Page, Text, Choices().Count));
        run.Do(() => Film.film.NextPage());
        Assert.Equal("Bye", Text);
        run.Do(() => Film.film.NextPage());
        Assert.Equal([7], ended);

        Start();
        run.Do(() => Choices()[1].Click());
        run.Do(() => Film.film.NextPage());
        Assert.Equal(4, Film.Page);             // the page turns by itself
        run.Until(() => Film.Page == 6, "the circle");
        run.Do(() => Film.film.NextPage());
        run.Do(() => Film.film.NextPage());
        Assert.Equal([7, 7], ended);
    }

    [Theory]
    [InlineData("""["Label{a}"LINES]""", ""","Redirect{a}" """, 100_000)]
    [InlineData("""["Redirect{x}","Redirect{end}"],["Label{x}","Buttons{}"]LINES,["Label{end}"]""", ",[]", 1900)]
    public void A_film_that_leads_astray_leaves_the_game_playing(string pages, string more, int times)
    {
        pages = pages.Replace("LINES", string.Concat(Enumerable.Repeat(more, times)));
        Start($$"""{"frames":[[],{{pages}}]}""", frames: 5);
        run.Do(Film.EndPressed);
        Assert.True(InputManager.InputEnabled);
    }

    [Fact]
    public void A_film_without_end_is_refused() =>
        Assert.Null(Dialogger_Data.Read($$"""{"frames":[[]{{string.Concat(Enumerable.Repeat(",[]", 100_000))}}]}"""));

    [Fact]
    public void Who_goes_back_hears_no_more_of_the_later_page()
    {
        static int Heard() => ChannelPlayer.Live.Count(static one => one.Clip.IsCalled("SFX_PowerUp"));
        Start("""{"frames":[["SpawnBox{1}"],["CutFromBlack"],["EngineSFX{SFX_PowerUp|Play|0}","EngineSFX{SFX_PowerUp|Play|0.5}"]]}""");
        run.Do(static () => Film.film.NextPage());
        Assert.Equal(1, Heard());
        run.Do(static () => Film.film.PreviousPage());
        run.Frames(40);
        Assert.Equal((1, 0), (Film.Page, Heard()));
    }

    [Fact]
    public void A_film_fades_in_from_black()
    {
        static float Black() => Film.film.fader.image.Color.A;
        Start("""{"frames":[[],[]]}""", frames: 5);
        Assert.InRange(Black(), 0.5f, 0.95f);
        run.Frames(30);
        Assert.Equal(0, Black());
    }

    [Fact]
    public void Who_has_turned_a_page_too_fast_sees_it_again_as_it_was()
    {
        const string Plain = "1|38|FFFFFFFF|FFFFFFFF|FFFFFFFF|000000FF|0|0|0}";
        Start($$"""
            {"frames":[["SpawnBox{1}"],["Box{1|0|0|1|1|1|1||One|0|{{Plain}}"],["Box{1|0|0|1|1|1|1||Two|0|{{Plain}}","Redirect{on}"],
            ["Box{1|0|0|1|1|1|1||Elsewhere|0|{{Plain}}"],["Label{on}","Box{1|0|0|1|0|1|1|||0|{{Plain}}","Timer{0.3}"],
            ["Box{1|0|0|1|1|1|1||Three|0|{{Plain}}","Buttons{Again|||on|||0|0|0|1||||0|0|0|}"]]}
            """);
        run.Do(static () => Film.film.PreviousPage());
        Assert.Equal(("One", false), (Text, Film.back.Object.IsActive));
        run.Do(static () => Film.film.NextPage());
        run.Do(static () => Film.film.PreviousPage());
        Assert.Equal(4, Film.Page);             // it turns by itself, and nobody can hinder that
        run.Until(static () => Film.Page == 5, "the answer");
        run.Frames(1);
        Assert.True(Film.back.Object.IsActive);
        run.Do(static () => Film.back.Click());
        Assert.Equal(("One", 0), (Text, Choices().Count));
        run.Do(static () => Film.film.NextPage());
        run.Until(static () => Film.Page == 5, "the answer again");
        Assert.Equal("Three", Text);
    }

    [Theory, InlineData("<Mouse>/leftButton"), InlineData("enter"), InlineData("<Gamepad>/buttonSouth")]
    public void Who_presses_on_and_on_chooses_no_answer_unread(string press)
    {
        Start(Story.Replace("[\"SpawnBox{1}\",\"CutToBlack\"],", "[\"SpawnBox{1}\"],[],", StringComparison.Ordinal));
        void Press()
        {
            FakeDevices.Press(press);
            run.Frames(2);
            FakeDevices.Release(press);
            run.Frames(18);
        }
        FakeDevices.Move(new(640, 385));
        for (int i = 0; i < 3; i++) Press();
        Assert.Equal((2, 2), (Film.Page, Choices().Count));
        run.Frames(60);
        var rect = (UiRect)Choices()[0].Transform;
        FakeDevices.Move(rect.AreaOnScreen().Center);
        Press();
        Assert.Equal("Load FadeToBlack", Text);
    }

    /// <summary>What the player reads in any kind of film, and the sign there that a press goes on; null while none does.</summary>
    static (string Text, SceneObject Sign)? Read()
    {
        if (Cinematic.Instance is { } animated)
            return animated.goOn.Object.IsActive
                ? (animated.bubbles.Object.GetBelow<Engine.Text.TextLabel>()!.Text, animated.goOn.Object) : null;
        if (Cutscene.Instance is { panels: { top: var top, bottom: var bottom } })
            return top.goOn.IsActive == bottom.goOn.IsActive ? null
                : (top.goOn.IsActive ? top : bottom) is var box ? (box.blitter.blitthis!, box.goOn) : null;
        if (CutscenePlayer.Instance is not { Page: > 0, film.IsWaiting: false } film) return null;
        var boxes = new List<Dialogger_BoxController>();
        film.Object.GetAllBelow(boxes);
        return ($"{film.Page}", boxes.Find(static box => box.goOn.IsActiveInScene)?.goOn ?? film.NextFull.Object);
    }

    /// <summary>Sees a film to its end, always with the first answer, and returns what there was to read.</summary>
    List<string> Watch(int id, Action<SceneObject> turn)
    {
        const int Most = 50;
        static bool Asks() => CutscenePlayer.Instance is { Page: > 0, film.choices.optionsShown: true };
        var seen = new List<string>();
        run.Do(() =>
        {
            if (id > 900) Cutscenes.PlayCinematic(id);
            else Cutscenes.Play(id);
        });
        run.Until(static () => Cutscenes.IsPlaying, "the film");
        while (seen.Count < Most)
        {
            run.Until(static () => !Cutscenes.IsPlaying || Asks() || Read() != null, "something to read");
            run.Frames(15);
            if (!Cutscenes.IsPlaying) break;
            if (Asks()) run.Do(static () => Choices()[0].Click());
            else if (Read() is var (text, sign))
            {
                seen.Add(text);
                turn(sign);
            }
        }
        return seen;
    }

    [Theory, InlineData(1), InlineData(2), InlineData(3), InlineData(4), InlineData(901), InlineData(902)]
    public void A_press_on_what_somebody_says_turns_one_page(int film)
    {
        var pages = Watch(film, _ => run.Do(static () =>
        {
            if (Cinematic.Instance is { } animated) animated.goOn.Click();
            else if (Cutscene.Instance is { } talk) talk.next();
            else Film.film.NextPage();
        }));
        run.Frames(60);
        Assert.Equal(pages, Watch(film, sign =>
        {
            FakeDevices.Move(((UiRect)sign.Transform).AreaOnScreen().Center);
            FakeDevices.Press("<Mouse>/leftButton");
            run.Frames(2);
            FakeDevices.Release("<Mouse>/leftButton");
            run.Frames(2);
        }));
    }

    [Fact]
    public void Answers_have_the_colours_that_the_film_gives()
    {
        Start("""{"frames":[[],["Buttons{Night|Snow||a|b||0|1|0|1|102040FF|F0F0F0||0|0|0|}"]]}""");
        var faces = Choices().Select(static it => it.Object.Get<Image>()!);
        Assert.Equal(["answer #102040FF", "answer #F0F0F0FF"], faces.Select(static face => $"{face.Sprite!.Name} {face.Color}"));
        Assert.True(Choices()[0].Caption!.Color.Brightness > 0.5f && Choices()[1].Caption!.Color.Brightness < 0.5f);
    }

    [Fact]
    public void What_cannot_be_loaded_holds_nobody_up_and_a_paused_actor_goes_on_with_the_next_page()
    {
        float begun = run.Host.Clock.Now;
        Start("""{"frames":[["Load{1|x|npc}","Load{2|x|music}","Load{3|x|actor}","Load{4|x,y|sfx}","Load{5|x|x}","Load{6|201|npc}","Box{1}","Buttons{"],["Object{6|1|1|0|1|0|0|0|0|FFFFFFFF}"],[]]}""");
        Assert.InRange(run.Host.Clock.Now - begun, 0, 8);
        var actor = Film.film.cam.Object.GetBelow<Engine.Animation.Animator>()!;
        actor.Speed = 0;
        run.Do(static () => Film.film.NextPage());
        Assert.Equal(1, actor.Speed);
    }

    [Fact]
    public void Whatever_ends_a_cutscene_gives_the_game_back_and_reports_it_once()
    {
        string before = Screen();
        foreach (var (what, end) in ((string, Action)[])
        [
            ("the last page", () => { Choices()[0].Click(); Film.film.NextPage(); Film.film.NextPage(); }),
            ("the flag", () => Film.EndPressed()),
            ("another one", () => Cutscenes.End()),
        ])
        {
            ended.Clear();
            sent.Clear();
            Start();
            Assert.NotEqual(before, Screen());
            run.Do(() => GameWindows.CloseAll());
            run.Do(InputManager.EnableInput);
            Assert.False(InputManager.InputEnabled);
            run.Do(end);
            run.Frames(80);
            Assert.Equal((what, before), (what, Screen()));
            Assert.Equal([7], ended);
            Assert.Single(sent, static line => line.Contains("watchCutscene"));
        }
    }

    [Fact]
    public void Only_the_newer_of_two_plays_and_one_that_cannot_play_still_lets_people_talk()
    {
        var told = new List<string>();
        run.Do(() =>
        {
            Cutscenes.Play(1, then: () => told.Add("one"));
            Cutscenes.Play(2, then: () => told.Add("two"));
        });
        Assert.Equal([1], ended);
        run.Until(() => CutscenePlayer.Instance is { Page: > 0 }, "the newer one");
        run.Do(() => Film.EndPressed());
        Assert.Equal([1, 2], ended);
        Assert.Equal(["two"], told);

        run.Trouble("lose=getDialog");
        run.Do(() => Cutscenes.Play(1, then: () => told.Add("lost")));
        run.Until(() => told.Count == 2, "the talk");
        Assert.False(Cutscenes.IsPlaying);
        Assert.Null(Dialogger_Data.Read("{\"frames\":[[\"CutToBlack\"]"));
        Assert.Null(Dialogger_Data.Read("{}"));
    }

    [Fact]
    public void A_friends_question_waits_for_the_end_of_the_film()
    {
        Start();
        run.Do(static () => UIConfirmation.Ask("Friends", "Marla wants to be your friend.", "Yes", null, "No", unexpected: true));
        run.Frames(30);
        Assert.Null(UIConfirmation.instance);
        FakeDevices.Press("escape");
        run.Until(() => !Cutscenes.IsPlaying, "the end of the film");
        run.Until(() => UIConfirmation.instance != null, "the question");
        run.Frames(20);
        Assert.True(UIConfirmation.IsAsking);
        FakeDevices.Release("escape");
        run.Frames(2);
        Assert.True(UIConfirmation.IsAsking);
    }

    [Fact]
    public void The_press_that_answers_a_question_does_not_skip_the_film()
    {
        Start();
        run.Do(static () => UIConfirmation.Ask("Options", "Really?", "Yes", null, "No"));
        run.Frames(3);
        FakeDevices.Press("escape");
        run.Frames(100);
        Assert.Equal((false, true), (UIConfirmation.IsAsking, Cutscenes.IsPlaying));
        FakeDevices.Release("escape");
        run.Frames(2);
    }

    [Fact]
    public void An_animated_film_waits_speaks_and_gives_the_game_back()
    {
        string before = Screen();
        var film = new SceneObject("Film");
        film.Add<Engine.Animation.Animator>();
        var commands = film.Add<UICutsceneManager>();
        run.Do(() => Templates.Make("Prefab/Cinematic", Game.Instance!.Transform)!.Get<Cinematic>()!.Begin(film, 901));
        run.Do(() => commands.speechBubble("Evening, @name!"));
        run.Do(commands.cutscenePause);
        var shown = Cinematic.Instance!;
        Assert.Equal((true, "Evening, Rowan!"), (shown.goOn.Object.IsActive, shown.bubbles.Object.GetBelow<Engine.Text.TextLabel>()!.Text));
        run.Do(shown.goOn.Click);
        Assert.Equal((false, 1f, 0), (shown.goOn.Object.IsActive, commands.anim!.Speed, shown.bubbles.Children.Count));
        run.Do(commands.cutsceneEnd);
        run.Frames(80);
        Assert.Equal(before, Screen());
        Assert.Equal([901], ended);
    }

    [Theory, InlineData("chair", true), InlineData("nothing", false)]
    public void An_animated_film_comes_from_its_archive_or_leaves_the_game_as_it_was(string name, bool plays)
    {
        string before = Screen();
        AssetBundleData? furniture = null;
        run.Do(() => AssetBundleDataLoader.Load([26], records => furniture = records[0], static _ => { }));
        run.Until(() => furniture != null, "the archive's record");
        void Tell() =>
            run.Do(() =>
                new ResponseGetCinematic { data = new() { ID = 901, Name = "The Fair", PrefabName = name, Bundle = furniture } }.Execute());
        Tell();
        if (plays) Tell();                      // the answer may come twice
        run.Until(() => Cinematic.Instance != null || ended.Count > 0, "the film");
        if (plays) Tell();
        run.Frames(80);
        Assert.Equal((plays, false), (Cutscenes.IsPlaying, UIManager.IsShown("Loader")));
        Assert.Equal(!plays, UIMessageBox.instance is { IsOpen: true });
        if (!plays) run.Do(UIMessageBox.instance!.ClickOkay);
        run.Do(Cutscenes.End);
        run.Frames(80);
        Assert.Equal(before, Screen());
        Assert.Equal([901], ended);
    }

    [Fact]
    public void An_animated_film_that_loads_gives_way_to_what_concerns_the_player_more()
    {
        run.Do(static () =>
        {
            new ResponseGetCinematic { data = new() { ID = 901, Bundle = new() { ID = 900, Filename = "films/far.ostrel3d" } } }.Execute();
            Entity.mainPlayer!.Die(0);
        });
        run.Expect("films/far");
        run.Until(() => ended.Count > 0, "the end of the film");
        run.Frames(50);
        Assert.Equal((false, false, true), (Cutscenes.IsPlaying, UIManager.IsShown("Loader"), Scenes.Find("UIRespawn(Clone)") != null));
    }

    [Fact]
    public void A_place_tells_its_story_before_it_is_seen()
    {
        run.Do(() => new ResponseQuestData
        {
            quests = [new() { QuestID = 6, turnin = [new() { QOID = 62, Quantity = 1, Name = "Old Nib" }] }], questsCopmlete = [0],
            questsAccepted = [6],
        }.Execute());
        run.Trouble("lose=questData");          // the server knows nothing of this quest
        run.Do(() => Area.SendTransfer("wickworks", "", "End", "Spawn"));
        run.Until(() => CutscenePlayer.Instance is { Page: > 0 }, "the film");
        Assert.Equal("wickworks", Area.currentArea?.mapName);
    }

    [Theory, InlineData("mumblewood"), InlineData("tallowby")]
    public void Another_map_ends_the_story_on_the_screen_and_so_does_the_same_one_when_it_loads_again(string map)
    {
        bool isTalking = false;
        Start(then: () => isTalking = true);
        if (map == Area.currentArea!.mapName) run.Do(static () => Area.reloadMap(Area.areaData!));
        else run.Do(() => Area.moveToArea(map));
        run.Until(() => Area.currentArea?.mapName == map && InputManager.InputEnabled && !UIManager.IsAnyShown, "the map");
        Assert.Equal([7], ended);
        Assert.False(isTalking || Cutscenes.IsPlaying);
    }

    [Theory, InlineData(1), InlineData(901), InlineData(902)]
    public void A_story_that_begins_while_its_map_loads_is_seen(int film)
    {
        run.Do(() =>
        {
            Area.reloadMap(Area.areaData!);
            if (film > 900) Cutscenes.PlayCinematic(film);
            else Cutscenes.Play(film);
        });
        run.Until(static () => Read() != null && !UIManager.IsAnyShown, "something to read");
        run.Do(Cutscenes.End);
        run.Until(static () => InputManager.InputEnabled && !UIManager.IsAnyShown, "the map");
    }

    [Fact]
    public void A_hero_who_dies_sees_the_countdown_and_no_story_that_was_on_its_way()
    {
        bool isTalking = false;
        Start(then: () => isTalking = true);
        run.Do(() =>
        {
            Cutscenes.Play(1, then: () => isTalking = true);
            Entity.mainPlayer!.Die(0);
        });
        run.Frames(200);
        Assert.Equal([7], ended);
        Assert.False(isTalking || Cutscenes.IsPlaying);
        Assert.NotNull(Scenes.Find("UIRespawn(Clone)"));
    }

    [Fact]
    public void A_story_leaves_its_music_to_the_map_only_if_it_says_so()
    {
        const string Text = """{"frames":[["Load{4|7|music}","OverrideMapMusic"],["CutFromBlack"]]}""";
        int usual = Area.currentArea!.SoundtrackID;
        foreach (var (text, replay, expected) in ((string, bool, int)[])[(Text, false, 7), (Text, true, usual),
            (Text.Replace("OverrideMapMusic", ""), false, usual)])
        {
            run.Do(() => Templates.Make("Prefab/Cutscene", Game.Instance!.Transform)!.Get<CutscenePlayer>()!
                .StartCutscene(Dialogger_Data.Read(text)!, 7, replay, null));
            run.Until(() => Film.Page > 0, "the first page");
            run.Do(() => Film.EndPressed());
            run.Until(() => AudioManager.IsPlaying(SoundChannel.Music, expected), $"music {expected}");
        }
    }
}
