using Everglow.Audio;
using Everglow.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Story;
using Everglow.Toolbox;

namespace Everglow.Client.Tests.Story;

/// <summary>The stage of cutscenes, as the editor uses it.</summary>
public sealed class CutsceneStageTests : IDisposable
{
    readonly GameRun run = new(null);
    readonly List<string> failures = [];
    Dialogger_Manager stage = null!;

    public void Dispose()
    {
        run.Do(() => stage.Object.DestroyNow());
        run.Dispose();
    }

    void Load(params List<string>[] pages)
    {
        run.Do(() =>
        {
            var canvas = new SceneObject("Canvas");
            canvas.Add<Canvas>();
            stage = Templates.Make("Prefab/CutsceneStage", canvas.Transform)!.Get<Dialogger_Manager>()!;
            stage.editor = true;
            stage.LoadFailed.Add(failures.Add);
            stage.Load(new() { frames = [.. pages] });
        });
        run.Until(() =>
        {
            Thread.Sleep(4);                   // archives take their time, and the film does not wait for ever
            return !stage.IsAssetLoadInProgress;
        }, "the cast");
    }

    void Show(int page)
    {
        run.Do(() => stage.LoadPage(page));
        run.Frames(100);
    }

    /// <summary>All that stands on the stage.</summary>
    string Seen()
    {
        var actors = stage.actorList.Select(static actor =>
            $"{actor.Line} {actor.Transform.Position} {actor.lastAnimName} {actor.lastAnim2Name} {actor.anim?.Current.Name} {actor.anim2?.Current.Name}");
        var answers = new List<Dialogger_OptionButton>();
        stage.choices.Object.GetAllBelow(answers);
        return string.Join('\n',
            [.. answers.Select(static answer => $"{answer.buttonColor.Sprite!.Name} {answer.buttonColor.Color}"),
                $"{stage.cam.Line} {stage.cam.Transform.Position} {stage.fader.image.Color}",
                .. stage.boxList.Select(static box => $"{box.Line} {box.text.Text}"), .. actors]);
    }

    [Fact]
    public void Any_page_looks_the_same_whichever_one_was_shown_before()
    {
        Load(["Load{1|1,FilmGoose|actor}", "Load{2|1,GreatLever|actor}", "SpawnBox{1}", "SpawnBox{2}", "CutToBlack"],
            ["Object{1|1|1|10|1|-300|0|0|0|FFFFFFFF|0|0|1}",
                BoxLine.Usual(1).With(BoxLine.Text, "@name").With(BoxLine.Visible, "1").ToString()],
            ["Object{1|1|-1|10|1|300|0|0|1 4 10 1 1|FFFFFFFF|0|0|1}", "Actor{1|Walk#Rest|1}", "Camera{1|50|0|1|0|1 4 6 1 1|0}",
                "Buttons{Not yet|||a|||0|0|0|1||||0|0|0|}"],
            ["Actor{1|n|1}", "Camera{1.2|0|0|1|0|1 4|0}", "Buttons{Red|||a|||0|0|0|1|FF0000|||0|0|0|}", "FadeToBlack"],
            ["Box{1|0|0}", "Buttons{Still red|||a|||0|0|0|1||||0|0|0|}"]);
        Assert.All(stage.actorList, static actor => Assert.False(actor.Object.IsActiveInScene));
        string[] seen = new string[5];
        foreach (int page in (int[])[1, 2, 3, 4])
        {
            Show(page);
            seen[page] = Seen();
        }
        Assert.Contains("@name", seen[1]);
        Assert.Contains("Object{2|1|1|10|", seen[1]);            // seen from the beginning, though no page names it
        Assert.Contains(" Walk Rest Walk Rest", seen[2]);
        Assert.Contains("Object{1|1|-1|10|1|300|0|0|1 4|", seen[3]);        // without the shake of the page before
        foreach (int page in (int[])[3, 1, 4, 2, 1, 3])
        {
            Show(page);
            Assert.Equal(seen[page], Seen());
        }
    }

    [Fact]
    public void A_sound_of_the_film_ends_by_its_own_name_and_all_end_together()
    {
        AudioManager.Init();
        Load(["Load{1|62,town|sfx}"], ["Sound{0|Bells|Play|0}"], ["Sound{0|Bells|Stop|}"],
            ["Sound{0|Bells|Play|0}", "Sound{0|Bells|Play|1}"]);
        stage.sfxList[0]!.MixerTracks[0].Name = "Bells";
        int Heard(int page)
        {
            run.Do(() => stage.LoadPage(page));
            return ChannelPlayer.Live.Count;
        }
        Assert.Equal([1, 0, 1], [Heard(1), Heard(2), Heard(3)]);
        run.Do(stage.KillSounds);
        run.Frames(60);
        Assert.Empty(ChannelPlayer.Live);
    }

    [Fact]
    public void What_does_not_load_is_named_and_leaves_its_number_to_nobody_else()
    {
        Load(["Load{1|999999|npc}", "Load{2|1,Nothing|sfx}", "Load{3|62,town|sfx}"], []);
        Assert.Equal(2, failures.Count);
        Assert.Contains(failures, static why => why.Contains("999999"));
        Assert.Equal([false, true], stage.sfxList.Select(static list => list != null));
        Assert.Equal(3, stage.dData.frames![0].Count);
    }

    [Fact]
    public void Only_staff_who_want_them_see_guides_and_the_camera_swings_up_by_as_much_as_the_film_says()
    {
        Load(["Load{1|1,FilmGoose|actor}"], ["Camera{1|0|0|1|0|0 0|0}"], ["Camera{1|0|0|1|0|2 4|3}"]);
        Show(1);
        int seen = Layers.Find("Cutscene");
        var goose = stage.GetActorFromID(1)!.Object;
        bool IsSeen(string part) => goose.Transform.Children[0].Object.Find(part)!.Layer == seen;
        Assert.Equal((true, false), (IsSeen("Goose"), IsSeen("Ground")));
        run.Do(() => stage.ShowsGuides = true);
        Assert.Equal((true, true), (IsSeen("Goose"), IsSeen("Ground")));
        run.Do(() => stage.LoadPage(2));
        run.Frames(50);
        Assert.InRange(stage.cam.Transform.Position.Y, 2.9f, 3.1f);
    }

    [Fact]
    public void An_actor_holds_the_page_until_he_is_ready()
    {
        Load(["Load{1|1,FilmGoose|actor}"], ["Timer{0.5}"], [], []);
        var goose = stage.GetActorFromID(1)!.Transform.Children[0].Object.Add<Dialogger_Interrupts>();
        Show(2);
        run.Do(goose.StartInterrupt);
        run.Do(stage.NextPage);
        Assert.Equal(2, stage.pageNumber);
        run.Do(goose.StopInterrupt);
        run.Do(stage.NextPage);
        Assert.Equal(3, stage.pageNumber);

        // A time that has run out turns the page all the same.
        stage.respectTimer = true;
        run.Do(() => stage.LoadPage(1));
        run.Do(goose.StartInterrupt);
        run.Frames(40);
        Assert.Equal(2, stage.pageNumber);
    }

    [Fact]
    public void A_page_that_only_repeats_where_the_camera_is_hides_no_words()
    {
        const string Move = "Camera{1.06|120|30|1|7|1 4|0}";
        Load(["SpawnBox{1}", "Invisibox"], [], [Move], [Move], [Move.Replace("120", "90")]);
        stage.editor = false;
        bool IsWordless(int page)
        {
            run.Do(() => stage.LoadPage(page));
            bool isHidden = stage.CheckInvisoboxes();
            run.Frames(60);
            return isHidden;
        }
        Assert.Equal([false, true, false, true], [IsWordless(1), IsWordless(2), IsWordless(3), IsWordless(4)]);
    }

    [Fact]
    public void Of_actors_with_the_same_order_the_nearer_one_stands_in_front_and_else_the_one_with_the_higher_number()
    {
        Load(["Load{3|1,FilmGoose|actor}", "Load{1|1,FilmGoose|actor}", "Load{2|1,GreatLever|actor}"], [],
            ["Object{2|1|1|10|2|0|0|5|0 0|FFFFFFFF|0|0|1}", "Object{3|1|1|10|2|0|0|-5|0 0|FFFFFFFF|0|0|1}"],
            ["Object{3|1|1|9|2|0|0|0|0 0|FFFFFFFF|0|0|1}"]);
        string FromBehind(int page)
        {
            Show(page);
            var groups = stage.actorList.Select(static actor => actor.Object.Get<SortingGroup>()!).ToList();
            groups.Sort(static (one, other) => one.CompareDepth(other));
            return string.Join(' ', groups.Select(static it => it.Object.Get<CutsceneActor>()!.ID));
        }
        Assert.Equal(["1 2 3", "2 1 3", "3 2 1"], [FromBehind(1), FromBehind(2), FromBehind(3)]);
    }

    [Fact]
    public void Larger_actors_shake_further()
    {
        Load(["Load{1|1,FilmGoose|actor}"], ["Object{1|1|1|10|1|0|0|0|0 0 10 1 2|FFFFFFFF|0|0|1}"],
            ["Object{1|1|1|10|3|0|0|0|0 0 10 1 2|FFFFFFFF|0|0|1}"]);
        float Furthest(int page)
        {
            float furthest = 0;
            for (int i = 0; i < 400; i++)          // each by chance
            {
                run.Do(() => stage.LoadPage(page));
                run.Frames(1);
                furthest = MathF.Max(furthest, MathF.Abs(stage.actorList[0].Transform.Position.X));
            }
            return furthest;
        }
        Assert.InRange(Furthest(1), 40, 60);
        Assert.InRange(Furthest(2), 120, 180);
    }

    [Theory]
    [InlineData("Walk", 0)]
    [InlineData("Walk,0.4", 1)]
    [InlineData("Walk,0,4", 1)]
    public void An_animation_waits_at_its_marks_unless_a_page_has_led_into_it(string played, float speed)
    {
        Load(["Load{1|1,FilmGoose|actor}"], [$"Actor{{1|{played}|1}}"]);
        Show(1);
        var goose = stage.GetActorFromID(1)!;
        var marks = goose.anim!.Object.Add<UICutsceneManager>();
        run.Do(() => marks.dialoggerPause("mark"));
        Assert.Equal((played, speed), (goose.lastAnimName, goose.anim.Speed));
    }

    [Fact]
    public void A_scene_that_turns_the_page_goes_on_from_there()
    {
        Load(["Load{1|1,FairFilm|actor}"], ["Actor{1|FairFilmClip,0.38|1}"], ["Actor{1|FairFilmClip,0.41|1}"], []);
        stage.editor = false;
        Show(1);
        Assert.Equal((2, 1f), (stage.pageNumber, stage.actorList[0].anim!.Speed));
    }

    [Fact]
    public void Numbers_with_a_comma_count_like_those_with_a_point()
    {
        Load(["Load{1|1,FilmGoose|actor}"], ["Object{1|1|1|10|2,5|-10,5|x|0|0,5 4|FFFFFFFF|0|0|1}"]);
        Show(1);
        var goose = stage.GetActorFromID(1)!.Transform;
        Assert.Equal((2.5f, -10.5f, 0), (goose.Scale.X, goose.Position.X, goose.Position.Y));
    }

    [Theory]
    [InlineData("2", "3", "0.3 1 Thought")]
    [InlineData("-1", "3", "none")]
    [InlineData("7", "0", "none")]
    public void The_lead_of_a_box_has_a_place_and_a_kind(string place, string kind, string seen)
    {
        Load(["SpawnBox{1}"], [BoxLine.Usual(1).With(BoxLine.Visible, "1").With(BoxLine.Lead, place).With(BoxLine.LeadStyle, kind).ToString()]);
        Show(1);
        var lead = stage.GetBoxFromID(1)!.smartArrow;
        string Kind() => string.Join(' ', lead.Children.Where(static it => it.Object.IsActive).Select(static it => it.Object.Name));
        Assert.Equal(seen, lead.Object.IsActive ? $"{lead.AnchorMin.X} {lead.AnchorMin.Y} {Kind()}" : "none");
    }

    [Theory]
    [InlineData("Marla\nLampkeeper")]
    [InlineData("<size=42>Marla</size>\n<size=24>Lampkeeper</size>")]
    public void A_speaker_has_his_name_however_a_film_writes_it(string name)
    {
        Load(["SpawnBox{1}"], [BoxLine.Usual(1).With(BoxLine.Name, name).ToString()]);
        Show(1);
        var box = stage.GetBoxFromID(1)!;
        Assert.Equal(("Marla", "Lampkeeper", "<size=42>Marla</size>\n<size=24>Lampkeeper</size>"), (box.nameStore, box.subStore, box.nameText.Text));
    }
}
