/*
 * Presses the buttons, fields and keys of the cutscene editor and compares the page's text lines,
 * and sometimes the stage, with what should result. The constructor runs for each test and leaves
 * actors 0 and 1 and text box 0 on page 1; Pages[0] holds the cast, so Pages[1] is the first page
 * that can be seen. Press runs an action and waits until the cast has loaded, while run.Do returns
 * without that wait, for tests that look at the state in between. Expected lines have the form
 * Command{id|value|...}, so a test breaks when the order of the values changes.
 */
using System.Numerics;
using Everglow.Core;
using Everglow.Editing;
using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Films;
using Everglow.Story;
using Everglow.Ui;

namespace Everglow.Client.Tests.Films;

/// <summary>What staff see and press in the editor for cutscenes.</summary>
public sealed class FilmWindowsTests : OnFilmEditor
{
    public FilmWindowsTests() : base(new("Scenes/CutsceneEditor"))
    {
        // The scene brings its own player, which has to finish loading before the cast is changed.
        Wait();
        // The numbers are given in order: 201 becomes actor 0 and 205 becomes actor 1, which all
        // tests rely on.
        Press(static () => Editor.AddToCast("npc", "201", "205"));
        Press(Editor.GeneratePage);
        Press(Editor.Button_AddBox);
    }

    static T Window<T>() where T : Component => Editor.Object.GetBelow<T>(true)!;
    static CutsceneActor Actor(int id) => Editor.player.GetActorFromID(id)!;

    /// <summary>
    /// Sets the whole text at once, without key events, and leaves the field so that the value is
    /// taken over. The last argument picks a field in rows that have several: field 1 of the place
    /// row is the second coordinate.
    /// </summary>
    void Type(PropertyRow row, string text, int field = 0) => Press(() =>
    {
        row.fields[field].Activate();
        row.fields[field].Text = text;
        row.fields[field].Deactivate();
    });

    /// <summary>
    /// Page 2 lets actor 0 run. Since page 1 can also be reached from there, a change on page 1 has
    /// to write his rest animation too, or he would go on running. Actor 1 has no other animation
    /// anywhere and gets no line.
    /// </summary>
    [Fact]
    public void Who_rests_on_a_page_rests_there_also_for_players_who_come_from_where_he_runs()
    {
        Press(Editor.GeneratePage);
        Press(static () => Editor.Properties_ActorAnimation(Actor(0), "Run"));
        Press(Editor.HomePage);
        Editor.autoAnimKey.Value = true;
        Press(static () => Editor.Set(Actor(0), ActorLine.X, "50"));
        Editor.autoAnimKey.Value = false;
        Assert.Contains("Actor{0|Idle|1}", Page);
        Assert.DoesNotContain("Actor{1|", Page);
    }

    /// <summary>
    /// Page 2 runs and leads to "end", a label that no page has yet. Page 3 comes next in the list,
    /// but is reached only by the answer on page 1, so the run of page 2 must not count as its
    /// former animation.
    /// </summary>
    [Fact]
    public void Who_runs_on_one_branch_rests_on_the_other_also_before_there_is_a_page_where_they_meet()
    {
        Press(static () => Editor.Put("Buttons", "Run", "Stay", "", "run", "stay"));
        Press(Editor.GeneratePage);
        Press(static () => Editor.Put("Label", "run"));
        Press(static () => Editor.LeadTo("end"));
        Press(static () => Editor.Properties_ActorAnimation(Actor(0), "Run"));
        Press(Editor.GeneratePage);
        Press(static () => Editor.Put("Label", "stay"));
        Assert.Equal("", Actor(0).lastAnimName);
    }

    [Fact]
    public void A_window_changes_what_it_shows_and_the_page_keeps_it()
    {
        var box = Window<BoxWindow>();
        Assert.True(box.IsRunning);
        Type(box.Win_BoxNamePlate, "Marla");
        Type(box.Win_BoxNameSub, "Lampkeeper");
        // The signs | { } separate the values of a line, so they are dropped and only the 1
        // between them stays. Tags, quotes and the ampersand are kept.
        Type(box.Win_BoxBody, """<b>"Tea & chairs"</b>|{1}""");
        Type(box.place, "12.5", 1);
        // Name and subtitle share one value with a line break between them, so this one line of
        // the page spans two lines of text.
        Assert.Contains("""Box{0|0|12.5|1|1|1.1|0.72|Marla""" + "\n" + """Lampkeeper|<b>"Tea & chairs"</b>1|""", Page);
        Assert.Equal("""<b>"Tea & chairs"</b>1""", box.Win_BoxBody.fields[0].Text);

        Press(static () => Editor.Select(Actor(1)));
        var actor = Window<ActorWindow>();
        Assert.Equal((true, false), (actor.IsRunning, box.IsRunning));
        Type(actor.Win_ActorScale, "1.5");
        // This is not a number, so the row goes back to 1.5.
        Type(actor.Win_ActorScale, "large");
        Assert.Equal("1.5", actor.Win_ActorScale.Text);
        Press(actor.ease.choices[4].Click);
        Press(actor.shakeKind.choices[2].Click);
        Press(actor.left.Click);
        Assert.Contains("Object{1|1|-1|10|1.5|0|-450|0|1 4 10 0.5 2|", Page);
        // Each click was a step of its own. Two steps back undo the turn to the left and the
        // shake, and leave the scale of 1.5 and the ease in "1 4".
        Press(Editor.LoadLastUndo);
        Press(Editor.LoadLastUndo);
        Assert.Contains("Object{1|1|1|10|1.5|0|-450|0|1 4|", Page);
        Assert.Equal("4", actor.ease.Text);
        // Only the movement is handed on: actor 0 gets "1 4" but keeps his own scale of 2 and his
        // place at -350.
        Press(actor.MoveAllAlike);
        Assert.Contains("Object{0|1|1|10|2|-350|-450|0|1 4|", Page);
    }

    /// <summary>Types a speech, and presses something else at once.</summary>
    void TypeAndClick(Func<UiRect> place)
    {
        // The field is never deactivated here, so the text reaches the page only if the click
        // itself makes the editor take it over. The place is asked for after the typing, when the
        // stage is as the click will find it.
        Press(static () => Editor.Select(Box(0)));
        run.Do(Window<BoxWindow>().Win_BoxBody.fields[0].Activate);
        FakeDevices.Type("Hello");
        run.Frames(2);
        Click(place());
    }

    [Fact]
    public void What_is_half_typed_stays_when_the_page_is_played_again_or_leads_on()
    {
        Editor.timers.Value = false;
        TypeAndClick(static () => (UiRect)Editor.timers.Object.Find("Off")!.Transform);
        Editor.timers.Value = false;
        Assert.Contains("|Hello|", Page);

        Press(static () => Editor.Put("Buttons", "Why?", "", "", "why"));
        Press(Editor.GeneratePage);
        Press(static () => Editor.Put("Label", "why"));
        Press(Editor.HomePage);
        // Empties the speech, so that the "Hello" found at the end can only come from the second
        // typing.
        Press(static () => Editor.Set(Box(0), BoxLine.Text, ""));
        // The answers need some frames before they can be clicked on the stage.
        run.Frames(30);
        TypeAndClick(static () => (UiRect)Editor.player.choices.buttonContainers[0].Transform);
        Assert.Equal(2, Editor.pageNum);
        // The click has already led to page 2, yet the words must be on page 1, where they were
        // typed.
        Assert.Contains("|Hello|", string.Join('\n', Editor.Pages[1]));
    }

    [Fact]
    public void Nobody_types_for_a_cast_that_is_still_on_its_way()
    {
        Press(Editor.Button_AddBox);
        Press(static () => Editor.Select(Box(0)));
        var field = Window<BoxWindow>().Win_BoxBody.fields[0];
        // Deleting a box loads the cast anew. Press would wait for that to end, and the moment in
        // which the field is locked would be missed.
        run.Do(static () => Editor.Button_DeleteBox(1));
        Assert.Equal((true, false), (Editor.player.IsAssetLoadInProgress, field.IsUsable));
        Wait();
        Assert.True(field.IsUsable);
    }

    /// <summary>
    /// Holding an arrow key counts as work on the page. The timer of 0.3 must not turn the page
    /// during the 50 frames in which the key is held, but must do so within 30 frames of its
    /// release.
    /// </summary>
    [Fact]
    public void The_time_of_a_page_stands_still_while_somebody_works_on_it()
    {
        Press(static () => Editor.Put("Timer", "0.3"));
        Press(Editor.GeneratePage);
        Press(Editor.HomePage);
        // Kept to show later that the movement has not slipped onto the page that follows.
        string next = string.Join('\n', Editor.Pages[2]);
        Press(static () => Editor.Select(Actor(0)));
        FakeDevices.Press("rightArrow");
        run.Frames(2);
        Editor.timers.Value = false;
        // The click switches the timers on, which were set to off just before.
        run.Do(Editor.timers.Object.Find("Off")!.Get<Button>()!.Click);
        run.Frames(50);
        Assert.Equal(1, Editor.pageNum);
        float moved = Actor(0).Line.GetFloat(ActorLine.X);
        FakeDevices.Release("rightArrow");
        run.Frames(30);
        Editor.timers.Value = false;
        Assert.Equal((2, next), (Editor.pageNum, Page));
        Assert.InRange(moved, -200, 0);
        // The place reached while the key was held is written to page 1, although the editor now
        // shows page 2.
        Assert.Contains($"Object{{0|1|1|10|2|{moved}|", string.Join('\n', Editor.Pages[1]));
    }

    [Fact]
    public void Without_the_auto_key_a_page_keeps_movements_and_what_is_pasted()
    {
        string before = Page;
        Editor.autoKey.Value = false;
        try
        {
            // With the auto key off, a new place or speech shows on the stage only, and the page's
            // text stays as it was.
            Press(static () => Editor.Set(Actor(0), ActorLine.X, "12"));
            Press(static () => Editor.Set(Box(0), BoxLine.Text, "Hello"));
            Assert.Equal(before, Page);
            // A new box still gets its own line; every other line must be as before.
            Press(Editor.Button_AddBox);
            Assert.Equal(before, string.Join('\n', Editor.Page.Where(static line => !line.StartsWith("Box{1|", StringComparison.Ordinal))));
            // A movement is written even so, and takes along the place of 12 that was set earlier
            // without being recorded.
            Press(static () => Editor.Set(Actor(0), ActorLine.Motion, "1 4"));
            Assert.Contains("Object{0|1|1|10|2|12|-450|0|1 4|", Page);
            Assert.DoesNotContain("Hello", Page);
            // Pasting writes the line as well: actor 1 takes over all values of actor 0 but keeps
            // his own number.
            Press(static () =>
            {
                Editor.Copy(Actor(0));
                Editor.Paste(Actor(1));
            });
            Assert.Contains("Object{1|1|1|10|2|12|-450|0|1 4|", Page);

            Press(Editor.GeneratePage);
            Press(Editor.HomePage);
            Press(static () =>
            {
                Editor.Set(Box(0), BoxLine.Text, "Hello");
                // The explicit key records what the auto key would otherwise have written.
                Editor.Keyframe_Object(Box(0));
            });
            Assert.Contains("|Hello|", Page);
            Press(Editor.NextPage);
            Assert.Equal("", Box(0).Line.GetString(BoxLine.Text));
        }
        finally { Editor.autoKey.Value = true; }
    }

    [Fact]
    public void An_animation_is_picked_from_those_that_somebody_has()
    {
        Press(static () => Editor.Select(Actor(0)));
        var names = Actor(0).stateNames.ToList();
        Press(Window<ActorWindow>().Win_AnimationButton.pick!.Click);
        var entries = new List<Button>();
        Window<Dialogger_RightClickManager>().contentParent.Object.GetAllBelow(entries);
        // The list offers the actor's own states, in their order, so entry 1 below is names[1].
        Assert.Equal(names, entries.Select(static entry => entry.Text));
        Press(entries[1].Click);
        Assert.Contains($"Actor{{0|{names[1]}|1}}", Page);
        Assert.Equal(names[1], Window<ActorWindow>().Win_AnimationButton.Text);

        Type(Window<ActorWindow>().animNormalizedTime, "0.5");
        Assert.Contains($"Actor{{0|{names[1]}|1|0.5}}", Page);
        // The animation starts at 0.5 and runs on during the frames that Press waits, hence a
        // range and not an exact value.
        Assert.InRange(Actor(0).anim!.Current.Share, 0.5f, 0.9f);

        // While the slider is held, its moment stands still.
        FakeDevices.Press("<Mouse>/leftButton");
        run.Frames(2);
        Type(Window<ActorWindow>().animNormalizedTime, "0.25");
        run.Frames(20);
        Assert.Equal(0.25f, Actor(0).anim!.Current.Share, 0.01f);
        FakeDevices.Release("<Mouse>/leftButton");
        run.Frames(10);
        // Once the button is released the animation runs on from 0.25, so ten frames later it is
        // past 0.26.
        Assert.InRange(Actor(0).anim!.Current.Share, 0.26f, 0.9f);
    }

    [Fact]
    public void Actors_are_selected_together_and_stay_so_when_the_cast_is_another_one()
    {
        Press(static () => Editor.Select(Actor(0), true));
        Press(static () => Editor.Select(Actor(1), true));
        Assert.Equal([Actor(0), Actor(1)], Editor.selectionList.Things);
        // Adding somebody builds the actors anew. The selection has to move to the new object with
        // the same number, not hold on to the former one.
        var former = Actor(1);
        Press(static () => Editor.AddToCast("npc", "201"));
        Assert.NotEqual(former, Actor(1));
        Assert.Equal([Actor(0), Actor(1)], Editor.selectionList.Things);
        // Adding the camera replaces the actors instead of joining them, even with the argument
        // that otherwise extends a selection.
        Press(static () => Editor.Select(Editor.player.cam, true));
        Assert.Equal([Editor.player.cam], Editor.selectionList.Things);

        ClickOnStage(Actor(0));
        FakeDevices.Press("leftCtrl", Modifiers.Ctrl);
        ClickOnStage(Actor(1));
        FakeDevices.Release("leftCtrl");
        Assert.Equal([Actor(0), Actor(1)], Editor.selectionList.Things);
    }

    /// <summary>
    /// With a turned camera, a way straight across the screen is a slanted one on the stage. The
    /// drag has to be converted, or the actor would drift away from the pointer.
    /// </summary>
    [Fact]
    public void An_actor_follows_the_pointer_also_while_the_camera_is_turned()
    {
        Press(static () => Editor.Set(Editor.player.cam, CameraLine.Turn, "20"));
        run.Frames(100);
        var before = OnScreen(Handle(Actor(0)));
        FakeDevices.Move(before);
        run.Frames(2);
        FakeDevices.Press("<Mouse>/leftButton");
        run.Frames(2);
        // Four moves of 15 add up to the 60 pixels expected below; the frames between them let the
        // editor see a drag and not one jump.
        for (int i = 1; i <= 4; i++)
        {
            FakeDevices.Move(before + new Vector2(15 * i, 0));
            run.Frames(2);
        }
        FakeDevices.Release("<Mouse>/leftButton");
        // The actor glides after the pointer, so he is measured only once he has arrived, with 3
        // pixels to spare.
        run.Frames(100);
        Assert.InRange(Vector2.Distance(before + new Vector2(60, 0), OnScreen(Handle(Actor(0)))), 0, 3);
    }

    /// <summary>
    /// Handles are not children of the actors; they lie beside the view and are found by the
    /// actor's name.
    /// </summary>
    static UiRect Handle(CutsceneActor actor) => (UiRect)Editor.player.view.Transform.Parent!.Object.Find(actor.Name)!.Transform;
    static Vector2 OnScreen(UiRect place) => place.AreaOnScreen().Center;

    void ClickOnStage(CutsceneActor actor) => Click(Handle(actor));

    /// <summary>
    /// Goes through the pointer, so whatever lies on top at that place gets the click, unlike a
    /// direct call of Button.Click. The frames between the steps let the pointer arrive before the
    /// button goes down.
    /// </summary>
    void Click(UiRect place)
    {
        FakeDevices.Move(OnScreen(place));
        run.Frames(2);
        FakeDevices.Press("<Mouse>/leftButton");
        run.Frames(3);
        FakeDevices.Release("<Mouse>/leftButton");
        Wait();
    }

    [Fact]
    public void Keys_move_what_is_selected_in_one_step_but_not_while_somebody_types()
    {
        Press(static () =>
        {
            Editor.Select(Actor(0));
            Editor.Select(Actor(1), true);
        });
        string before = Page;
        // Rounded, since the places are sums of many small steps.
        static int[] Places() => [.. Editor.selectionList.Things.Select(static it => (int)MathF.Round(it.Line.GetFloat(ActorLine.X)))];
        int[] places = Places();
        FakeDevices.Press("rightArrow");
        run.Frames(50);
        FakeDevices.Release("rightArrow");
        run.Frames(3);
        Assert.Equal(places.Select(static x => x + 200), Places());
        // One step back undoes all 50 frames of movement for both actors, so holding a key is a
        // single step.
        Press(Editor.LoadLastUndo);
        Assert.Equal(before, Page);

        // While the field is active the arrow key belongs to its text, and the selected actors
        // stay where they are.
        run.Do(Window<ActorWindow>().Win_ActorScale.fields[0].Activate);
        FakeDevices.Press("rightArrow");
        run.Frames(5);
        FakeDevices.Release("rightArrow");
        run.Frames(3);
        Assert.Equal(before, Page);
    }

    /// <summary>
    /// Scaling keeps the last selected actor in place and draws the others towards him. Five
    /// notches take the scale from 2 to 1, so the distance of 400 halves to 200: actor 0 goes from
    /// -300 to -100 and actor 1 stays at 100.
    /// </summary>
    [Fact]
    public void Ctrl_and_the_wheel_scale_the_selected_actors_together_in_one_step()
    {
        Press(static () =>
        {
            Editor.Set(Actor(0), ActorLine.X, "-300");
            Editor.Set(Actor(1), ActorLine.X, "100");
            Editor.Select(Actor(0));
            Editor.Select(Actor(1), true);
        });
        string before = Page;
        FakeDevices.Press("leftCtrl", Modifiers.Ctrl);
        for (int i = 0; i < 5; i++)
        {
            FakeDevices.Scroll(-1);
            run.Frames(2);
        }
        FakeDevices.Release("leftCtrl");
        run.Frames(3);
        Assert.Equal(["-100", "100"], Editor.selectionList.Things.Select(static it => it.Line.GetString(ActorLine.X)));
        Assert.All(Editor.selectionList.Things, static it => Assert.Equal("1", it.Line.GetString(ActorLine.Scale)));
        Assert.NotEqual(before, Page);
        Press(Editor.LoadLastUndo);
        Assert.Equal(before, Page);
    }

    [Fact]
    public void What_is_still_typed_belongs_to_the_one_it_was_typed_for()
    {
        Press(static () => Editor.Select(Actor(0)));
        var field = Window<ActorWindow>().Win_ActorScale.fields[0];
        // All in one action and without leaving the field: choosing another actor has to hand 1.5
        // to actor 0 first, and only then show the 2 of actor 1.
        Press(() =>
        {
            field.Activate();
            field.Text = "1.5";
            Editor.Select(Actor(1));
        });
        Assert.Equal(("1.5", "2", "2"), (Scale(0), Scale(1), field.Text));
        static string Scale(int actor) => Actor(actor).Line.GetString(ActorLine.Scale);
    }

    [Fact]
    public void A_question_takes_the_keys_until_it_is_answered()
    {
        Press(static () => Editor.Select(Actor(0)));
        string before = Page;
        run.Do(static () => Editor.SaveWindowOpen("file,save"));
        Press("rightArrow");
        Assert.Equal(before, Page);
        Press("escape");
        Assert.False(Editor.saveWindow.IsActive);

        run.Do(Editor.LoginData);
        // With its field left, the window itself has to hold the keys back, not the typing.
        run.Do(Window<Dialogger_ValueBoxManager>().field.Deactivate);
        Press("rightArrow");
        Assert.Equal(before, Page);
        Press("escape");
        // The same key now moves the actor, which proves that it was the open question that
        // stopped it before.
        Press("rightArrow");
        Assert.NotEqual(before, Page);
    }

    /// <summary>
    /// The first case types an address with a path, of which only the site is kept, so that the
    /// path added on opening does not appear twice. The second types nothing and takes the
    /// suggested address.
    /// </summary>
    [Theory, InlineData("https://staff.example.org/Everglow/Monsters/", "https://staff.example.org/"), InlineData("", null)]
    public void The_list_of_numbers_asks_for_its_address_once(string typed, string? site)
    {
        WebEditButton.BaseURL = "";                // whoever has signed in as staff before this test knows one
        var opened = new List<string>();
        Desktop.Opened.Add(opened.Add);
        run.Do(Editor.OpenNPCDatabase);
        FakeDevices.Type(typed);
        run.Frames(2);
        Press("enter");
        // What stands there in grey counts too.
        Assert.Equal((site ?? Main.BaseURL + "staff/") + "Everglow/Monsters", Assert.Single(opened));
        // Two delegates made from the same method of the same list are equal, so this removes the
        // one added above.
        Desktop.Opened.Remove(opened.Add);
    }

    /// <summary>
    /// Holds a key for five frames and lets go, without waiting for the cast as the other Press
    /// does.
    /// </summary>
    void Press(string key)
    {
        FakeDevices.Press(key);
        run.Frames(5);
        FakeDevices.Release(key);
        run.Frames(3);
    }

    [Fact]
    public void Escape_takes_back_what_was_typed()
    {
        Press(static () => Editor.Select(Actor(0)));
        string before = Page;
        var label = Window<PageField>().Object.GetBelow<TextInput>()!;
        // One field belongs to the selected actor and the other to the page; Escape has to work
        // alike in both.
        foreach (var field in (TextInput[])[Window<ActorWindow>().Win_ActorScale.fields[0], label])
        {
            string text = field.Text;
            run.Do(field.Activate);
            FakeDevices.Type("3");
            run.Frames(2);
            // The first key replaces what stood there: a scale of "2" becomes "3", not "23".
            Assert.Equal("3", field.Text);
            Press("escape");
            Assert.Equal((text, before), (field.Text, Page));
        }
    }

    [Fact]
    public void The_first_press_records_somebody_and_the_next_one_takes_him_off()
    {
        Press(static () => Editor.Select(Actor(0)));
        // Exactly one of the two buttons shows, depending on whether the page has a line for the
        // selected actor.
        var keys = Window<PropertyWindows>();
        (bool, bool) Shown() => (keys.button_Keyframe.IsActive, keys.button_RemoveKey.IsActive);
        Assert.Equal((true, false), Shown());
        Press(keys.Button_AddKeyframe);
        Assert.Equal((false, true), Shown());
        Assert.Contains("Object{0|", Page);
        Press(keys.Button_RemoveKeyframe);
        Assert.Equal((true, false), Shown());
        Assert.DoesNotContain("Object{0|", Page);
    }

    [Fact]
    public void No_handle_lies_over_the_tools_of_a_text_box()
    {
        var tools = Editor.player.GetBoxFromID(0)!.Object.GetBelow<Dialogger_EditorComponents_Box>(true)!;
        var handle = Handle(Actor(0));
        Assert.True(handle.Object.IsActive);
        var view = Editor.player.view;
        // Both places are turned from screen to film coordinates; their difference times
        // StageUnits is the way the actor has to go for his handle to land on the tools.
        var way = view.ToFilm(OnScreen((UiRect)tools.move.Transform)) - view.ToFilm(OnScreen(handle));
        Press(static () => Editor.Select(Actor(0)));
        Press(() => Actor(0).MoveTo(Actor(0).Line.GetPoint(ActorLine.X) + way * view.StageUnits));
        run.Frames(20);
        Assert.InRange(Vector2.Distance(OnScreen((UiRect)tools.move.Transform), OnScreen(handle)), 0, 5);
        // The handle stays while its actor is selected, even over the tools. It makes way only
        // when the box is selected.
        Assert.True(handle.Object.IsActive);
        Press(static () => Editor.Select(Box(0)));
        Assert.False(handle.Object.IsActive);
    }

    [Fact]
    public void Whoever_comes_later_stays_off_the_pages_of_the_others()
    {
        Press(static () => Editor.AddToCast("npc", "201"));
        // The 0 after the number hides him on this page, and it stays 0 when he is moved below.
        Assert.Contains("Object{2|0|", Page);
        Assert.StartsWith("Hidden on earlier pages", Editor.fileStats.Text);
        // Places are rounded down to hundredths, not to the nearest: 1.239 becomes 1.23 and -0.001
        // becomes -0.01.
        Press(static () => Editor.Set(Actor(2), ActorLine.X, "1.239"));
        Press(static () => Editor.Set(Actor(2), ActorLine.Y, "-0.001"));
        Assert.Contains("Object{2|0|1|10|2|1.23|-0.01|", Page);
    }

    [Fact]
    public void The_same_window_lists_music_and_sounds()
    {
        var sounds = Window<SoundsWindow>();
        run.Do(Window<PropertyWindows>().OpenMusicWindow);
        Assert.Equal("No Music Loaded", sounds.MusicWindowHeader.Text);
        Press(static () => Editor.AddToCast("music", "2"));
        Assert.Equal("Music Properties", sounds.MusicWindowHeader.Text);
        Press(static () => Editor.Properties_StopMusic(2));
        Assert.Contains("Music{Stop|2|}", Page);
        // The last line of Pages[0] is the music just added. Taking it out of the cast also
        // removes the line on the page that stops it.
        Press(static () => Editor.Delete_Actor(Editor.Pages[0][^1]));
        Assert.DoesNotContain("Music", Page);
        Assert.Equal("No Music Loaded", sounds.MusicWindowHeader.Text);
        run.Do(Window<PropertyWindows>().OpenSFXWindow);
        Assert.Equal("SFX Properties", sounds.MusicWindowHeader.Text);
        Assert.Equal("Engine", sounds.Object.GetBelow<SoundItem>()!.text.Text);

        var items = new List<SoundItem>();
        sounds.Object.GetAllBelow(items);
        // With sounds switched off a trial would be silent, so the editor has to say why.
        Editor.sounds.Value = false;
        run.Do(items[1].play.Click);
        Assert.StartsWith("You do not hear it", Editor.fileStats.Text);
    }

    [Fact]
    public void A_sound_of_the_page_can_begin_later()
    {
        Press(static () => Editor.Properties_EnginePlaySound("SFX_Bad"));
        run.Do(() => Window<PropertyWindows>().OpenSoundWindow("EngineSFX{SFX_Bad|Play|0}"));
        // Twice, because the first change rewrites the line the window was opened with; the second
        // has to find the line as it is now and not add another.
        foreach (string seconds in (string[])["2", "3"])
        {
            Type(Window<SoundWindow>().Sound_TimerField, seconds);
            Assert.Equal($"EngineSFX{{SFX_Bad|Play|{seconds}}}",
                Assert.Single(Editor.Page, static line => line.StartsWith("EngineSFX", StringComparison.Ordinal)));
        }
    }

    /// <summary>
    /// Both rows name the same sound, so the number and name are not enough to tell which one is
    /// edited: the Stop row must stay untouched when the Play row changes.
    /// </summary>
    [Fact]
    public void Each_row_of_a_sound_opens_what_it_does()
    {
        const string Play = "Sound{0|Door|Play|2}", Stop = "Sound{0|Door|Stop|}";
        Press(static () => Editor.Rewrite(static page => page.AddRange([Play, Stop])));
        run.Do(() => Window<PropertyWindows>().OpenSoundWindow(Play));
        Type(Window<SoundWindow>().Sound_TimerField, "3");
        Assert.Equal(["Sound{0|Door|Play|3}", Stop], Editor.Page[^2..]);
        Press(Editor.LoadLastUndo);
        Assert.Equal("2", Window<SoundWindow>().Sound_TimerField.Text);
        run.Do(() => Window<PropertyWindows>().OpenSoundWindow(Stop));
        // Only starting a sound can be delayed here, so the row that stops it offers no time.
        Assert.False(Window<SoundWindow>().buttonShelf_Sound_Timer.IsActive);
    }

    [Fact]
    public void An_answer_on_the_stage_leads_on()
    {
        Press(Editor.GeneratePage);
        Press(static () => Editor.Put("Label", "why"));
        Press(Editor.HomePage);
        Press(static () => Editor.Put("Buttons", "Why?", "", "", "why"));
        run.Frames(30);
        Click((UiRect)Editor.player.choices.buttonContainers[0].Transform);
        Assert.Equal(2, Editor.pageNum);
    }

    [Fact]
    public void An_answer_that_leads_nowhere_is_red()
    {
        run.Do(Window<PropertyWindows>().OpenButtonWindow);
        var answers = Window<AnswersWindow>();
        var (text, target) = (answers.texts[0].fields[0], answers.targets[0].fields[0]);
        // Going from the text to the target takes over the answer and puts it on the stage, which
        // must not pull the cursor out of the target field.
        Press(() =>
        {
            text.Activate();
            text.Text = "Why?";
            target.Activate();
        });
        Assert.True(target.IsEditing);             // though the answer has appeared on the stage
        Type(answers.targets[0], "whu");
        Assert.Contains("Buttons{Why?|||whu|||||", Page);
        // Taken while no page has the label "whu", to compare with the color once the target
        // exists.
        var color = target.Label!.Color;
        Press(static () => Editor.Put("Label", "why"));
        Type(answers.targets[0], "why");
        Assert.NotEqual(color, target.Label!.Color);
        Press(answers.Clear);
        Assert.DoesNotContain("Buttons", Page);
    }
}
