using Everglow.Audio;
using Everglow.Core;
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
