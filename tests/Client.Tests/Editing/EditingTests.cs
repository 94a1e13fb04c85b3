/*
 * Checks undo history, selection, the reading of typed values, property rows and stored drafts.
 * History and Selection run on lambdas over local variables, so their tests need no Host; the rows
 * need a headless one with the game's templates mounted. The drafts test restarts the host again
 * and again over one temporary folder and changes static state, which its finally block puts back.
 * Within a test the steps build on each other, so a step moved or removed changes what later
 * assertions find.
 */
using Everglow.Core;
using Everglow.Editing;
using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Start;
using Everglow.World;

namespace Everglow.Client.Tests.Editing;

/// <summary>What all editors for staff share.</summary>
public sealed class EditingTests
{
    [Fact]
    public void What_happens_in_one_frame_or_one_drag_is_one_step_back()
    {
        string work = "a";
        bool isDragging = false;
        // Two steps are kept at most. The history holds no work of its own: it reads and restores
        // the variable through the lambdas.
        var history = new History(2, () => work, state => work = state, () => isDragging);
        history.Begin();
        void Change(string to)
        {
            work = to;
            history.Touch();
        }

        Change("b");
        Change("c");
        history.Flush();
        // During a drag, Flush records nothing and Undo does nothing, so "d" stays. The drag
        // becomes one step from "c" to "e" at the first Flush after it ends.
        isDragging = true;
        Change("d");
        history.Flush();
        history.Undo();
        Assert.Equal("d", work);
        Change("e");
        isDragging = false;
        history.Flush();
        // A Touch that leaves the state as it was adds no step; otherwise the next Undo would stop
        // at "e" instead of "c".
        Change("e");
        history.Flush();
        history.Undo();
        Assert.Equal("c", work);
        history.Undo();
        Assert.Equal(("a", false), (work, history.CanUndo));
        history.Redo();
        history.Redo();
        Assert.Equal(("e", false), (work, history.CanRedo));

        Change("f");
        history.Undo();                            // takes the step that is due, and the limit drops the oldest
        history.Undo();
        Assert.Equal(("c", false), (work, history.CanUndo));
        // Touch alone ends the redo, before any Flush has recorded the change.
        Change("g");
        Assert.False(history.CanRedo);
    }

    [Fact]
    public void One_action_tells_once_what_is_selected()
    {
        var told = new List<string>();
        var shown = new SortedSet<string>();
        // The first lambda marks single things; Changed then passes the main one, which is the
        // last selected. By that time the marks are up to date, so each entry in told can list
        // them.
        var selection = new Selection<string>((thing, isSelected) => _ = isSelected ? shown.Add(thing) : shown.Remove(thing));
        selection.Changed.Add(main => told.Add($"{main}: {string.Join(' ', shown)}"));
        selection.Select("a");
        selection.Select("a");
        selection.Select("b");
        selection.Toggle("c");
        selection.Deselect("c");
        // Until the block is disposed nothing is told, so a Clear and three Selects give the one
        // entry "z: x y z".
        using (selection.Together())
        {
            selection.Clear();
            foreach (string thing in (string[])["x", "y", "z"]) selection.Select(thing, true);
        }
        selection.Select("y");
        selection.Clear();
        selection.Clear();
        // The second Select of "a" and the second Clear change nothing and leave no entry. When
        // "c" is deselected, "b" becomes the main one again.
        Assert.Equal(["a: a", "b: b", "c: b c", "b: b", "z: x y z", "y: y", ": "], told);
    }

    /// <summary>
    /// A number must be finite and fit its type: 1e39 is beyond float, 4294967296 is beyond int,
    /// and 2.5 is not whole. Spaces around it and exponents are accepted, but a comma is not,
    /// whatever the culture.
    /// </summary>
    [Theory]
    [InlineData("2.5", 2.5f, 7)]
    [InlineData(" -3 ", -3, -3)]
    [InlineData("1e3", 1000, 1000)]
    [InlineData("2,5", 7, 7)]
    [InlineData("NaN", 7, 7)]
    [InlineData("1e39", 7, 7)]
    [InlineData("4294967296", 4294967296, 7)]
    [InlineData("-", 7, 7)]
    [InlineData("", 7, 7)]
    public void Text_that_is_no_such_number_leaves_the_old_one(string text, float number, int whole)
    {
        (float, int) values = (7, 7);
        FieldValue.Read(text, ref values.Item1);
        FieldValue.Read(text, ref values.Item2);
        Assert.Equal((number, whole), values);
    }

    /// <summary>
    /// The # is optional, case does not matter and colour names work. Five digits are refused, so
    /// the white from before stays.
    /// </summary>
    [Theory]
    [InlineData("#3366CC", "3366CC")]
    [InlineData("3366cc", "3366CC")]
    [InlineData("red", "FF0000")]
    [InlineData("3366c", "FFFFFF")]
    [InlineData("", "FFFFFF")]
    public void Text_that_is_no_colour_leaves_the_old_one(string text, string colour)
    {
        var value = Color.White;
        FieldValue.Read(text, ref value);
        Assert.Equal(colour, FieldValue.Write(value));
    }

    [Fact]
    public void A_row_tells_what_staff_have_set_and_leads_back()
    {
        _ = new Host(HostOptions.Headless);
        Library.MountGame();
        var canvas = new SceneObject("Canvas").Add<UiRect>();
        canvas.Object.Add<Canvas>();
        PropertyRow Make(string template) => Library.Load<Template>(template)!.Instantiate(canvas).Get<PropertyRow>()!;
        var told = new List<string>();
        static void Type(TextInput field, string text)
        {
            // Text set between Activate and Deactivate stands for typing; the row takes the value
            // over when the field is deactivated.
            field.Activate();
            field.Text = text;
            field.Deactivate();
        }

        var place = Make("UI/Tools/PairRow");
        place.Edited.Add(() => told.Add($"{place[0]} {place[1]}"));
        place.Show("1.5", "2");
        // 1.50 equals the 1.5 shown and "two" is no number, so neither raises Edited. Only " 3 "
        // does, and it is trimmed.
        Type(place.fields[0], "1.50");
        Type(place.fields[1], "two");
        Type(place.fields[1], " 3 ");
        Assert.Equal(("1.5 3", "3"), (Assert.Single(told), place.fields[1].Text));
        place.fields[0].Activate();
        place.fields[0].Text = "7";
        // Show spares the field that is being typed in and updates the other one.
        place.Show("5", "6");                      // while somebody types
        Assert.Equal(("7", "6"), (place.fields[0].Text, place.fields[1].Text));
        // Taking the focus away ends the typing like Deactivate, so 7 is reported together with
        // the 6 shown meanwhile.
        UiEvents.Selected = null;
        Assert.Equal(["1.5 3", "7 6"], told);

        var colour = Make("UI/Tools/ColourRow");
        colour.SetUsual("FFFFFF");
        colour.Show("FFFFFF");
        // The reset button is there only while the value differs from the usual one.
        Assert.False(colour.reset!.Object.IsActive);
        Type(colour.fields[0], "#3366cc");
        Assert.Equal(("3366CC", "3366CC", true), (colour.Text, FieldValue.Write(colour.swatch!.Color), colour.reset.Object.IsActive));
        colour.reset.Click();
        Assert.Equal(("FFFFFF", false), (colour.Text, colour.reset.Object.IsActive));

        var ease = Make("UI/Tools/EaseRow");
        ease.Show("2");
        ease.choices[4].Click();
        Assert.Equal(4, ease.Whole);
    }

    [Fact]
    public void Unsaved_work_outlives_the_game_for_each_server()
    {
        string before = Folders.Data, folder = Path.Combine(Path.GetTempPath(), Path.GetRandomFileName());
        // Stands for closing and reopening the game: Quit runs the Quitting handlers while the old
        // folder is still set, and the new host is then pointed at the same folder.
        void Start()
        {
            Host.Current.Quit();
            _ = new Host(HostOptions.Headless);
            (Folders.Data, Store.IsKept) = (folder, true);
        }

        ServerStore.OwnWorld = "http://127.0.0.1:7/game/";
        Launch.PointAt(ServerStore.OwnWorld, "");
        var (skills, scenes) = (new Drafts("skill"), new Drafts("scene"));
        try
        {
            Start();
            Game.serverName = "A / b";
            skills.Keep(3, new("half"));
            skills.Keep(3, new("whole", new("stored", "Cut", new(2026, 6, 1)), new(2026, 6, 2)));
            skills.Keep(4, new("other"));
            Assert.Equal("whole", skills.Find(3)?.Work);
            // A draft kept as late as during Quit must still reach the disk.
            Host.Current.Quitting.Add(() => skills.Keep(7, new("last")));
            Start();
            Assert.Equal("last", skills.Find(7)?.Work);
            Assert.Equal((new("whole", new("stored", "Cut", new(2026, 6, 1)), new(2026, 6, 2)), new("other"), null),
                (skills.Find(3), skills.Find(4), scenes.Find(3)));
            // The file name joins kind, server name and number, with space and slash turned into
            // underscores. Text without any heading is taken whole as the work, its leading blank
            // lines included.
            Desktop.Files.Folder("drafts").Write("skill-A___b-5.txt", "\n\n{\"Name\":\"old\"}"u8.ToArray());
            Assert.Equal(new("\n\n{\"Name\":\"old\"}"), skills.Find(5));
            skills.Drop(3);
            Assert.Null(skills.Find(3));

            // Two heroes can play on one computer. What an earlier game has left belongs to the first one.
            var (rowan, nora) = (new Drafts("skill", hero: "Rowan"), new Drafts("skill", hero: "Nora"));
            // Order matters: Rowan asks first and so takes over the draft that was kept without a
            // hero. After that neither Nora nor the drafts without a hero find it.
            Assert.Equal(("last", null), (rowan.Find(7)?.Work, nora.Find(7)));
            nora.Keep(7, new("Nora's"));
            Start();
            Assert.Equal(("last", "Nora's", null), (rowan.Find(7)?.Work, nora.Find(7)?.Work, skills.Find(7)));

            // Each open editor has a draft of its own. When both are closed, the one that was changed last is found first.
            int[] numbers = [scenes.TakeNumber(out var first), scenes.TakeNumber(out var second)];
            Assert.Equal([0, 1], numbers);
            scenes.Keep(0, new("first", null, new(2026, 6, 1)));
            scenes.Keep(1, new("second", null, new(2026, 6, 2)));
            first!.Dispose();
            // Number 1 is still held by the second editor, so 0 is the only draft free to be
            // found.
            Assert.Equal(0, scenes.TakeNumber(out first));
            first!.Dispose();
            second!.Dispose();
            Assert.Equal(1, scenes.TakeNumber(out second));
            second!.Dispose();
            Start();
            string file = Path.Combine(folder, "drafts", "skill-A___b-4.txt");
            // A locked file reads as no draft instead of throwing. The Keep that follows must not
            // replace the draft nobody could read, which is why "other" is found again further
            // down.
            using (new FileStream(file, FileMode.Open, FileAccess.ReadWrite, FileShare.None)) Assert.Null(skills.Find(4));
            skills.Keep(4, new("of somebody who has not seen the other one"));
            Start();
            // Another game has the world open, and this one forgets its own.
            ServerStore.OwnWorldStays = false;
            // With goWithWorld, and a world that does not stay, drafts live apart from the stored
            // ones: 4 is not found at first, and dropping it leaves the stored "other" alone.
            var passing = new Drafts("skill", goWithWorld: true);
            Assert.Null(passing.Find(4));
            passing.Keep(4, new("passing"));
            Assert.Equal("passing", passing.Find(4)?.Work);
            passing.Drop(4);
            Start();
            ServerStore.OwnWorldStays = true;
            Assert.Equal((null, "other"), (skills.Find(3), skills.Find(4)?.Work));
            // The address counts as well as the server name, which is still the same here.
            Launch.PointAt("https://play.example.org/game/", "");
            Assert.Null(skills.Find(4));
            // An earlier game has left this one, for whatever server.
            Desktop.Files.Folder("drafts").Write("skill-A___b-6.txt", "{\"Name\":\"old\"}"u8.ToArray());
            // A file that names no server goes to the first server that asks for it, and from then
            // on its own world no longer finds it.
            Assert.Equal("{\"Name\":\"old\"}", skills.Find(6)?.Work);
            Start();
            Assert.Equal("{\"Name\":\"old\"}", skills.Find(6)?.Work);
            Launch.PointAt(ServerStore.OwnWorld, "");
            Assert.Null(skills.Find(6));
            Game.serverName = "C";
            Assert.Null(skills.Find(4));
        }
        finally
        {
            // Restart before restoring, so that whatever the last host writes on quitting lands in
            // the temporary folder, which is deleted last.
            Start();
            (Game.serverName, Folders.Data, Store.IsKept) = ("", before, false);
            Directory.Delete(folder, true);
        }
    }
}
