using System.Net;
using System.Net.Sockets;
using System.Text;
using Everglow.Audio;
using Everglow.Core;
using Everglow.Editing;
using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Films;
using Everglow.Start;
using Everglow.Story;
using Everglow.World;

namespace Everglow.Client.Tests.Films;

/// <summary>Making a cutscene: pages, what they keep, and the way back.</summary>
public sealed class FilmEditorTests : OnFilmEditor
{
    /// <summary>Other processes test at the same time, and have the same folder.</summary>
    static readonly string FileName = $"test{Environment.ProcessId}";

    public FilmEditorTests() : base(new(null))
    {
        foreach (string key in (string[])["dl_autoKey", "dl_autoAnKey", "dl_timer"]) Store.Delete(key);
        Begin();
    }

    public override void Dispose()
    {
        run.Do(Editor.Object.DestroyNow);
        if (Desktop.Files.Folder("cutscenes") is var films && films.Has(FileName)) films.Delete(FileName);
        base.Dispose();
    }

    void Open(params List<string>[] pages) => Open(new Dialogger_Data { frames = [.. pages] });

    void Open(Dialogger_Data film)
    {
        Desktop.Files.Folder("cutscenes").Write(FileName, Encoding.UTF8.GetBytes(film.Write()));
        Press(static () =>
        {
            Editor.CutFileName.Text = FileName;
            Editor.SaveWindowOpen("file,load");
        });
    }

    [Fact]
    public void Every_change_is_one_step_back_and_the_last_one_leads_to_the_film_as_it_was()
    {
        Action[] changes =
        [
            Editor.GeneratePage,
            Editor.Button_AddBox,
            static () => Editor.Set(Box(0), BoxLine.Text, "Hello"),
            static () => Editor.Properties_PlayMusic(4),
            static () => Editor.Put("Label", "hello"),
            Editor.GeneratePage,
            static () => Editor.SetFade("CutToBlack"),
            Editor.DeletePage,
            static () => Editor.AddToCast("bg", "tallowby-evening.png"),
            static () => Editor.Delete_Actor(Editor.Pages[0][^1]),
            static () => Editor.Button_DeleteBox(0),
        ];
        var states = new List<string>();
        foreach (var change in changes)
        {
            states.Add(Editor.dData.Write());
            Press(change);
            Assert.NotEqual(states[^1], Editor.dData.Write());
        }
        string last = Editor.dData.Write();
        foreach (string state in states.AsEnumerable().Reverse())
        {
            Press(Editor.LoadLastUndo);
            Assert.Equal(state, Editor.dData.Write());
        }
        foreach (var _ in changes) Press(Editor.LoadLastRedo);
        Assert.Equal(last, Editor.dData.Write());
    }

    [Fact]
    public void A_recorded_page_keeps_all_that_does_not_stand_on_the_stage()
    {
        Open(["SpawnBox{1}", "Load{9|77777|npc}"],
            ["Label{a}", "Object{9|1|1}", "Actor{9|Run|1}", "Timer{2}", "CinemaResume{3}", "Redirect{b}"], ["Label{b}"]);
        Press(Editor.HomePage);
        Press(static () => Editor.Set(Editor.player.cam, CameraLine.X, "50"));
        string box = BoxLine.Usual(1).ToString();
        Assert.Equal(
            [box, "Label{a}", "Object{9|1|1}", "Actor{9|Run|1}", "Timer{2}", "CinemaResume{3}", "Camera{1|50|0|1|0|0 0|0}"],
            Editor.Page);
        Assert.Equal(["Redirect{b}"], Editor.Pages[2]);            // which leads on once the page was seen
        Assert.Equal(["Label{b}", box], Editor.Pages[3]);
        Assert.Equal(["SpawnBox{1}", "Load{9|77777|npc}"], Editor.Pages[0]);
    }

    [Fact]
    public void Only_lines_about_the_same_thing_are_duplicates()
    {
        Open([""], ["Object{1|0|0}", "Object{1|5|5}", "Object{10|0}", "Object{100|0}", "Camera{1|0}", "Camera{2|0}", "Box{1|0|FadeToBlack}",
            "FadeToBlack", "EngineSFX{SFX_Bad|Play|0}", "EngineSFX{SFX_Good|Play|0}", "Sound{0|Door|Play|0}", "Sound{0|Drum|Play|0}",
            "Actor{1|Idle|1}", "Actor{1|Idle|1}", "Actor{1|Run|1}", "Actor{1|Idle|1}"]);
        Press(Editor.Button_RT_RemoveDuplicates);
        Assert.Equal(["Object{1|0|0}", "Object{10|0}", "Object{100|0}", "Camera{1|0}", "Box{1|0|FadeToBlack}",
            "FadeToBlack", "EngineSFX{SFX_Bad|Play|0}", "EngineSFX{SFX_Good|Play|0}", "Sound{0|Door|Play|0}", "Sound{0|Drum|Play|0}",
            "Actor{1|Idle|1}", "Actor{1|Run|1}", "Actor{1|Idle|1}"], Editor.Pages[1]);
    }

    [Fact]
    public void Sounds_that_go_take_their_lines_along_and_leave_those_of_the_others()
    {
        Open(["Load{1|62,door|sfx}", "Load{2|62,town|sfx}"], ["Sound{0|Door|Play|0}", "Sound{1|Drum|Play|0}"]);
        Press(static () => Editor.Delete_Actor(Editor.Pages[0][0]));
        Assert.Equal(["Sound{0|Drum|Play|0}"], Editor.Pages[1]);
    }

    [Fact]
    public void A_copied_page_comes_without_the_parts_that_are_switched_off()
    {
        Open([""], ["Label{a}", "Camera{1|50}", "Music{Play|4|}"], ["Timer{2}", "Label{b}"]);
        Press(Editor.HomePage);
        Press(static () => Editor.CopyToSlot(0));
        Press(Editor.NextPage);
        Store.SetInt("dl_copySound", 1);
        Press(static () => Editor.PasteFromSlot(0));
        Store.Delete("dl_copySound");
        Assert.Equal(["Label{b}", "Camera{1|50}"], Editor.Page);
    }

    [Fact]
    public void A_copied_page_leads_where_the_original_does()
    {
        Open([""], ["Label{a}", "Camera{1|50}"], ["Redirect{c}"], ["Label{b}", "Camera{1|60}"], ["Redirect{a}"], ["Label{c}", "Camera{1|70}"]);
        foreach (var (from, to, label) in ((int, int, string)[])[(1, 3, "c"), (5, 1, "")])
        {
            Press(() => Editor.TurnTo(from));
            Press(static () => Editor.CopyToSlot(0));
            Press(() => Editor.TurnTo(to));
            Press(static () => Editor.PasteFromSlot(0));
            Assert.Equal(label, Editor.GoesTo);
        }
        Press(Editor.LoadLastUndo);
        Assert.Equal("c", Editor.GoesTo);
    }

    [Fact]
    public void A_change_is_kept_by_its_page_also_when_the_next_page_comes_at_once()
    {
        string box = BoxLine.Usual(1).ToString();
        Open(["SpawnBox{1}"], [box, "Timer{1}"], [box, "Timer{2}"]);
        Press(Editor.HomePage);
        Press(static () =>
        {
            Editor.Set(Box(1), BoxLine.Text, "First");
            Editor.NextPage();
        });
        Assert.Equal(2, Editor.pageNum);
        Assert.Contains("|First|", string.Join(' ', Editor.Pages[1]));
        Assert.DoesNotContain("First", Page);
        Press(Editor.LoadLastUndo);
        Assert.Equal((1, $"{box}\nTimer{{1}}"), (Editor.pageNum, Page));
    }

    [Fact]
    public void The_next_page_is_the_one_that_this_page_leads_to()
    {
        Open([""], ["Redirect{end}"], ["Label{other}"], ["Label{end}", "Redirect{nowhere}"]);
        Press(Editor.HomePage);
        Press(Editor.NextPage);
        Assert.Equal(3, Editor.pageNum);
        Press(Editor.NextPage);
        Assert.Equal((3, "No page is called \"nowhere\"."), (Editor.pageNum, Editor.fileStats.Text));
    }

    [Fact]
    public void A_page_keeps_its_jump_whatever_is_done_behind_it()
    {
        string box = BoxLine.Usual(1).ToString();
        void OpenIt() => Open(["SpawnBox{1}"], [box, "Label{a}"], [box, "Redirect{end}"], [box, "Label{end}"]);
        OpenIt();
        Press(Editor.NewFilm);
        Assert.Single(Editor.Pages);                               // nothing was to be saved
        OpenIt();
        Press(Editor.HomePage);
        Assert.Equal("end", Editor.GoesTo);
        Press(static () => Editor.Set(Box(1), BoxLine.Text, "Hello"));
        Press(Editor.GeneratePage);
        Assert.Equal((3, ""), (Editor.pageNum, Editor.GoesTo));
        Press(static () => Editor.LeadTo("a"));
        Press(Editor.PreviousPage);
        Assert.Equal((1, "end"), (Editor.pageNum, Editor.GoesTo));
        Press(static () => Editor.LeadTo(""));
        Press(Editor.NextPage);
        Assert.Equal((2, "a"), (Editor.pageNum, Editor.GoesTo));
        Press(Editor.DeletePage);
        Assert.Equal([1, 3], [Editor.pageNum, Editor.Pages.Count]);
        Press(Editor.LoadLastUndo);
        Assert.Equal((2, "a"), (Editor.pageNum, Editor.GoesTo));
    }

    [Fact]
    public void A_page_with_a_time_waits_for_whoever_works_on_it()
    {
        Editor.timers.Value = true;
        Open([""], ["Timer{0.3}"], [""]);
        Press(Editor.HomePage);
        FakeDevices.Press("<Mouse>/leftButton");
        run.Frames(30);
        Assert.Equal(1, Editor.pageNum);
        FakeDevices.Release("<Mouse>/leftButton");
        run.Frames(30);
        Assert.Equal(2, Editor.pageNum);
    }

    [Fact]
    public void A_film_that_plays_follows_its_redirects_but_staff_can_turn_to_each_page()
    {
        Open([""], ["Timer{0.3}"], ["Label{on}", "Redirect{end}"], [""], ["Label{end}"]);
        Press(Editor.HomePage);
        Press(Editor.NextPage);
        Assert.Equal(2, Editor.pageNum);
        Press(Editor.HomePage);
        run.Do(Editor.timers.Object.Find("Off")!.Get<Button>()!.Click);
        run.Frames(40);
        Assert.Equal(4, Editor.pageNum);
    }

    [Fact]
    public void Nothing_goes_on_behind_the_page_that_loads_the_cast()
    {
        AudioManager.Init();
        Editor.timers.Value = true;
        Open([""], ["EngineSFX{SFX_PowerUp|Play|0}", "Timer{0.3}"], ["EngineSFX{SFX_PowerUp|Play|0}"]);
        Editor.player.blockSounds = false;
        run.Do(Editor.HomePage);
        Assert.Single(ChannelPlayer.Live);
        run.Do(Editor.ReturnToSetup);
        run.Frames(40);
        Assert.Equal((0, 0, 0), (Editor.pageNum, Editor.player.pageNumber, ChannelPlayer.Live.Count()));
    }

    /// <summary>Answers the next request to the staff's web, and returns what was sent.</summary>
    string Answer(HttpListener web, string text, Action press, int status = 200)
    {
        run.Do(press);
        string sent = Answer(web, text, status);
        string before = Editor.fileStats.Text;
        run.Until(() => Editor.fileStats.Text != before || Editor.saveWindow.IsActive, "the end of the request");
        return sent;
    }

    /// <param name="status">0 for a connection that breaks.</param>
    /// <param name="meanwhile">What staff do before the answer comes.</param>
    string Answer(HttpListener web, string text, int status = 200, Action? meanwhile = null)
    {
        var asked = web.GetContextAsync();
        run.Until(() => asked.IsCompleted, "a request");
        if (meanwhile != null) Press(meanwhile);
        string sent = WebUtility.UrlDecode(new StreamReader(asked.Result.Request.InputStream).ReadToEnd());
        if (status == 0)
        {
            // A connection that breaks before anything has come would be tried again.
            asked.Result.Response.ContentLength64 = 2;
            asked.Result.Response.OutputStream.Write("{"u8);
            asked.Result.Response.Abort();
        }
        else
        {
            asked.Result.Response.StatusCode = status;
            asked.Result.Response.Close(Encoding.UTF8.GetBytes(text), true);
        }
        return sent;
    }

    /// <summary>Lets an answer arrive that shall change nothing.</summary>
    void LetItCome()
    {
        for (int i = 0; i < 25; i++)
        {
            Thread.Sleep(20);
            run.Frames(1);
        }
    }

    static HttpListener ServeStaff()
    {
        var web = Listen();
        Launch.PointAt(web.Prefixes.Single(), "");
        StaffWeb.Name = "Rowan";
        StaffWeb.KeepKey("a secret&");
        return web;
    }

    static void Publish()
    {
        Editor.SaveWindowOpen("db,save");
        Editor.SaveHitYes();
    }

    [Fact]
    public void The_answer_to_one_film_does_not_number_the_next()
    {
        using var web = ServeStaff();
        Open([], []);
        Press(Editor.GeneratePage);
        run.Do(Publish);
        Answer(web, "412", meanwhile: static () =>
        {
            Editor.NewFilm();
            Editor.SaveHitYes();
        });
        LetItCome();
        Assert.Equal((1, ""), (Editor.Pages.Count, Editor.DBCutscenID.Text));
    }

    [Fact]
    public void Only_a_number_means_that_the_film_is_published()
    {
        using var web = ServeStaff();
        Open([], []);
        string sent = Answer(web, "No right to do that, a secret&", Publish);
        Assert.StartsWith("staff=Rowan&s_key=a secret&&id=&json={", sent);
        Assert.Equal(("Not saved: No right to do that, ***", ""), (Editor.fileStats.Text, Editor.DBCutscenID.Text));
        // Only who is refused needs another login.
        Assert.False(DialogGround.IsShown);
        Answer(web, "Who are you?", Publish, 403);
        Assert.True(DialogGround.IsShown);
        // With it, the film is published at once.
        sent = Answer(web, "Who are you?", static () =>
        {
            var login = Editor.Object.GetBelow<Dialogger_ValueBoxManager>()!;
            (login.field.Text, login.tagField.Text) = ("Marla", "another secret");
            login.tagField.Submitted.Raise("");
        }, 403);
        Assert.StartsWith("staff=Marla&s_key=another secret&", sent);
        Press(Editor.Object.GetBelow<Dialogger_ValueBoxManager>()!.Close);
        Answer(web, "412", () =>
        {
            Publish();
            Publish();                             // a second film it must not become
            Assert.StartsWith("The film is still being saved.", Editor.fileStats.Text);
        });
        Assert.Equal(("saved to db as 412", "412"), (Editor.fileStats.Text, Editor.DBCutscenID.Text));
        Assert.Equal("412", Dialogger_Data.Parse(Encoding.UTF8.GetString(Desktop.Files.Folder("cutscenes").Read(FileName)!))!.ID);
        Press(Editor.GeneratePage);
        Assert.Equal("not saved", Editor.fileStats.Text);
        Press(Editor.LoadLastUndo);
        Press(Editor.CopyToClipboard);
        Assert.Equal("412", Dialogger_Data.Parse(Desktop.Clipboard)!.ID);
        Press(static () => Editor.Put("Timer", "2"));

        string work = Editor.dData.Write();
        void Load()
        {
            Editor.SaveWindowOpen("db,load");
            Editor.SaveHitYes();
        }
        Answer(web, "<html>Sorry</html>", Load);
        Assert.Equal(work, Editor.dData.Write());
        Answer(web, WebUtility.HtmlEncode("""{"frames":[[],["Label{&lt;b&gt;, a secret&}"]]}"""), Load);
        Assert.Equal((0, "Label{<b>, a secret&}"), (Editor.pageNum, Editor.Pages[1][0]));
        foreach (var (text, read) in ((string, string)[])[("Tom &amp; Ann", "Tom & Ann"), ("&lt;3 &quot;3&quot;", "<3 &quot;3&quot;")])
        {
            Answer(web, $$"""{"frames":[[],["Label{{{text}}}"]]}""", static () => Editor.SaveWindowOpen("db,load"));
            Assert.Equal($"Label{{{read}}}", Editor.Pages[1][0]);
        }
    }

    /// <summary>A file keeps the number that it has on the server where it was made. Here, that may be somebody else's.</summary>
    [Fact]
    public void Who_publishes_a_film_hears_first_which_one_it_replaces()
    {
        using var web = ServeStaff();
        Open(new Dialogger_Data { ID = "412", cutsceneName = "Geese", frames = [[], []] });
        string asked = Answer(web, """{"ID":"412","cutsceneName":"Lamps","frames":[[]]}""", static () => Editor.SaveWindowOpen("db,save"));
        Assert.EndsWith("&id=412", asked);
        Assert.True(Editor.saveWindow.IsActive);
        Assert.Contains("412 is \"Lamps\", and this is \"Geese\".", Editor.saveBody.Text);
        Press(Editor.SaveHitNo);
        Press(static () => Editor.DBCutscenID.Text = "");
        Assert.Contains("&id=&json={", Answer(web, "413", Publish));
        Assert.Equal("413", Editor.DBCutscenID.Text);

        // Of the same name, it is the same film, and a file may be older than what colleagues have published.
        Open(new Dialogger_Data { ID = "412", cutsceneName = "Geese", frames = [[], []] });
        Answer(web, Theirs, static () => Editor.SaveWindowOpen("db,save"));
        Assert.Equal("Which version shall be live?", Editor.saveMessage.Text);

        // Without a login there is no answer to wait for.
        Press(Editor.SaveHitNo);
        Press(Editor.SaveHitNo);
        StaffWeb.Name = "";
        Press(static () => Editor.SaveWindowOpen("db,save"));
        Assert.Equal(("Save to database?", ""), (Editor.saveMessage.Text, Editor.fileStats.Text));
    }

    [Theory, InlineData(true), InlineData(false)]
    public void Who_goes_on_with_a_film_hears_that_a_colleague_has_published_another_version(bool keepsOwn)
    {
        using var web = ServeStaff();
        Open([], ["Label{first}"]);
        Answer(web, "412", Publish);
        Press(Editor.HomePage);
        Press(static () => Editor.Put("Label", "mine"));
        string mine = Editor.dData.Write();
        run.Do(Editor.Object.DestroyNow);
        Begin();
        Answer(web, """{"ID":"412","cutsceneName":"Geese","frames":[[],["Label{theirs}"]]}""", Editor.SaveHitYes);
        run.Until(static () => Editor.saveWindow.IsActive, "the question");
        Assert.Contains("\"Geese\"", Editor.saveBody.Text);
        string file = Editor.saveBody.Text.Split('"')[1];
        Press(keepsOwn ? Editor.SaveHitNo : Editor.SaveHitYes);
        Assert.Equal((keepsOwn ? "Label{mine}" : "Label{theirs}", "412"), (Editor.Pages[1][0], Editor.DBCutscenID.Text));
        if (keepsOwn) return;
        Assert.Equal(mine, Dialogger_Data.Parse(Encoding.UTF8.GetString(Desktop.Files.Folder("cutscenes").Read(file)!))!.Write()
            .Replace("\"ID\":\"412\"", "\"ID\":null"));
        Desktop.Files.Folder("cutscenes").Delete(file);
    }

    [Fact]
    public void A_question_stays_the_one_that_was_asked_and_the_next_one_waits()
    {
        using var web = ServeStaff();
        LeaveUnsaved(() => Answer(web, "412", Publish));
        run.Do(Editor.SaveHitYes);
        Answer(web, Theirs, meanwhile: static () => Editor.SaveWindowOpen("file,save"));
        LetItCome();
        Assert.Equal("Save to disk?", Editor.saveMessage.Text);
        Press(Editor.SaveHitYes);
        Assert.Equal(("Go on with the published version?", "Label{mine}"), (Editor.saveMessage.Text, Editor.Pages[1][0]));

        // Nor does another film take the place of the one that a question is about.
        Press(Editor.SaveHitNo);
        run.Do(static () => Editor.SaveWindowOpen("db,load"));
        Answer(web, Theirs, meanwhile: static () => Editor.SaveWindowOpen("file,save"));
        LetItCome();
        Assert.Equal("Label{mine}", Editor.Pages[1][0]);
        Press(Editor.SaveHitNo);
        Assert.Equal("Label{theirs}", Editor.Pages[1][0]);
    }

    /// <summary>Ends the editor with a film that is not saved, and opens it again.</summary>
    void LeaveUnsaved(Action? before = null)
    {
        Open([], ["Label{first}"]);
        before?.Invoke();
        Press(Editor.HomePage);
        Press(static () => Editor.Put("Label", "mine"));
        run.Do(Editor.Object.DestroyNow);
        Begin();
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Who_does_not_answer_is_asked_again(bool isSettled)
    {
        LeaveUnsaved();
        if (isSettled) Press(Editor.Settle);
        run.Do(Editor.Object.DestroyNow);
        Begin();
        Assert.Equal((true, "Go on where you stopped?"), (Editor.saveWindow.IsActive, Editor.saveMessage.Text));
        Press(Editor.SaveHitYes);
        Assert.Equal("Label{mine}", Editor.Pages[1][0]);
    }

    static string Film(string name, string label) => $$"""{"ID":"412","cutsceneName":"{{name}}","frames":[[],["Label{{{label}}}"]]}""";
    static string Theirs => Film("Geese", "theirs");

    [Fact]
    public void Nobody_replaces_what_a_colleague_has_published_without_being_asked()
    {
        using var web = ServeStaff();
        run.Do(static () => Editor.DBCutscenID.Text = "412");
        Answer(web, Film("Lamps", "first"), static () => Editor.SaveWindowOpen("db,load"));
        Press(Editor.HomePage);
        Press(static () => Editor.Put("Label", "mine"));
        static void Ask() => Editor.SaveWindowOpen("db,save");

        // What is typed when the question comes no longer changes which film it is about.
        Answer(web, Film("Lamps", "first"), static () =>
        {
            Ask();
            Editor.DBCutscenID.Activate();
        });
        Assert.Equal(("Save to database?", false), (Editor.saveMessage.Text, Editor.DBCutscenID.IsEditing));
        // He publishes while the question is open, and again while the next one is.
        foreach (string name in (string[])["Geese", "Ducks"])
        {
            run.Do(Editor.SaveHitYes);
            Answer(web, Film(name, "theirs"));
            run.Until(static () => Editor.saveWindow.IsActive, "the question");
            Assert.Equal(("Which version shall be live?", "Mine"), (Editor.saveMessage.Text, Editor.saveYes.Text));
            Assert.Contains("\"Lamps\"", Editor.saveBody.Text);
            Assert.Contains($"\"{name}\"", Editor.saveBody.Text);
        }
        // Who only closes the questions keeps his own, and is asked again.
        Press(Editor.SaveHitNo);
        Assert.Equal("Go on with the published version?", Editor.saveMessage.Text);
        Press(Editor.SaveHitNo);
        Assert.Equal((false, "Label{mine}"), (Editor.saveWindow.IsActive, Page));
        Answer(web, Film("Ducks", "theirs"), Ask);
        Assert.Equal("Which version shall be live?", Editor.saveMessage.Text);
        run.Do(Editor.SaveHitYes);
        Answer(web, Film("Ducks", "theirs"));
        Assert.Contains("Label{mine}", Answer(web, "412", static () => { }));
        Assert.Equal("saved to db as 412", Editor.fileStats.Text);

        // While the server does not tell what it has, nothing replaces it.
        Answer(web, "", Ask, 0);
        run.Do(Editor.SaveHitYes);
        Answer(web, "", 0);
        run.Until(static () => Editor.fileStats.Text.StartsWith("Not saved: "), "the end of the attempt");
    }

    [Fact]
    public void The_music_of_a_film_ends_when_staff_begin_another_one()
    {
        run.Do(static () => new SceneObject("Music").Add<Music>());
        AudioManager.Init();
        Press(static () => Editor.AddToCast("music", "2"));
        Press(Editor.GeneratePage);
        Press(static () =>
        {
            Editor.player.blockMusic = false;
            Editor.Properties_PlayMusic(0);
        });
        Assert.True(AudioManager.IsPlaying(SoundChannel.Music, 2));
        Press(static () => Editor.Properties_ClearMusic(0));
        run.Until(static () => !AudioManager.IsPlaying(SoundChannel.Music, 2), "silence on a page without music");
        Press(static () => Editor.Properties_PlayMusic(0));
        Assert.True(AudioManager.IsPlaying(SoundChannel.Music, 2));
        Press(Editor.NewFilm);
        Press(Editor.SaveHitYes);
        run.Until(static () => !AudioManager.IsPlaying(SoundChannel.Music, 2), "silence");
    }

    [Fact]
    public void Who_goes_back_hears_no_more_of_the_later_page()
    {
        AudioManager.Init();
        Open([], [""], ["EngineSFX{SFX_PowerUp|Play|0}", "EngineSFX{SFX_PowerUp|Play|0.5}"]);
        Editor.player.blockSounds = false;
        Press(Editor.HomePage);
        run.Do(Editor.NextPage);
        Assert.Single(ChannelPlayer.Live);
        run.Do(Editor.PreviousPage);
        run.Frames(40);
        Assert.Empty(ChannelPlayer.Live);
    }

    static HttpListener Listen()
    {
        for (int tries = 0; ; tries++)
        {
            var web = new HttpListener();
            web.Prefixes.Add($"http://localhost:{FreePort()}/");
            try
            {
                web.Start();
                return web;
            }
            catch (HttpListenerException) when (tries < 10) { }          // somebody else has taken the port meanwhile
        }
    }

    static int FreePort()
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        return ((IPEndPoint)listener.LocalEndpoint).Port;
    }

    [Fact]
    public void A_new_film_gets_a_file_of_its_own_and_staff_hear_what_they_replace()
    {
        string Ask(string file)
        {
            Press(() =>
            {
                Editor.CutFileName.Text = file;
                Editor.SaveWindowOpen("file,save");
            });
            return Editor.saveBody.Text;
        }
        var files = Desktop.Files.Folder("cutscenes");
        Press(Editor.NewFilm);
        string first = Editor.CutFileName.Text;
        Assert.False(files.Has(first));
        Press(static () => Editor.setupName.Text = "Geese");
        Assert.Contains("will be a new file", Ask(first));
        Press(Editor.SaveHitYes);
        Assert.EndsWith("holds an earlier state of this cutscene.", Ask(first));
        Press(Editor.SaveHitNo);
        files.Write(first, Encoding.UTF8.GetBytes("""{"cutsceneName":"Geese","frames":[[],["Label{theirs}"]]}"""));
        Assert.EndsWith("holds what another editor has saved there since.", Ask(first));
        Press(Editor.SaveHitNo);
        Press(Editor.NewFilm);
        string second = Editor.CutFileName.Text;
        Assert.NotEqual(first, second);
        Press(static () => Editor.SaveWindowOpen("file,load"));
        Assert.Contains($"\"{first}\"", Editor.fileStats.Text);
        Assert.EndsWith("holds \"Geese\".", Ask(first));
        files.Delete(first);
    }

    [Fact]
    public void What_was_not_saved_is_there_when_the_editor_opens_again()
    {
        Press(Editor.GeneratePage);
        Press(static () => Editor.Put("Label", "unsaved"));
        string work = Editor.dData.Write();
        run.Do(Editor.Object.DestroyNow);
        Begin();
        Assert.Single(Editor.Pages);
        Press(Editor.SaveHitYes);
        Assert.Equal((work, "not saved"), (Editor.dData.Write(), Editor.fileStats.Text));

        // Who begins another one finds it in a file.
        run.Do(Editor.Object.DestroyNow);
        Begin();
        string file = Editor.saveBody.Text.Split('"')[1];
        Press(Editor.SaveHitNo);
        Press(Editor.GeneratePage);
        Assert.Equal(work, Encoding.UTF8.GetString(Desktop.Files.Folder("cutscenes").Read(file)!));
        Desktop.Files.Folder("cutscenes").Delete(file);
    }
}
