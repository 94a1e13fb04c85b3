using System.Diagnostics;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Tests;

public sealed class StoreTests : IDisposable
{
    readonly string before = Folders.Data, folder = Path.Combine(Path.GetTempPath(), Path.GetRandomFileName());

    public StoreTests()
    {
        Folders.Data = folder;
        Start();
    }

    public void Dispose()
    {
        Store.IsKept = false;
        Folders.Data = before;
        if (Directory.Exists(folder)) Directory.Delete(folder, true);
    }

    string SettingsFile => Path.Combine(folder, "settings.json");

    /// <summary>Simulates a restart of the game.</summary>
    static Host Start()
    {
        var host = new Host(HostOptions.Headless);
        Store.IsKept = true;
        return host;
    }

    [Fact]
    public async Task A_value_is_not_lost_when_the_file_is_read_while_it_is_written()
    {
        for (int i = 0; i < 200; i++)
        {
            Store.SetInt("count", i);
            var writing = Task.Run(Store.Flush);
            while (!writing.IsCompleted)
            {
                Store.Refresh();
                Assert.Equal(i, Store.GetInt("count"));
            }
            await writing;
        }
    }

    [Fact]
    public void Values_of_any_name_are_still_there_after_a_restart()
    {
        Store.SetText("sf.hint.12.Index:2#0/@output0:\"Damage\"\n", "ž\u0001\ud83d\ude00");
        Store.SetInt("gold", -7);
        Store.SetFloat("volume", 0.1f);
        Store.SetText("gone", "x");
        Store.Delete("gone");
        Store.Flush();
        Start();
        Assert.Equal("ž\u0001\ud83d\ude00", Store.GetText("sf.hint.12.Index:2#0/@output0:\"Damage\"\n"));
        Assert.Equal((-7, 0.1f, null, false), (Store.GetInt("gold"), Store.GetFloat("volume"), Store.GetInt("volume"), Store.Has("gone")));
    }

    [Fact]
    public void The_file_is_written_soon_and_when_the_game_ends()
    {
        Store.SetInt("a", 1);
        Assert.False(File.Exists(SettingsFile));
        Assert.True(SpinWait.SpinUntil(() => File.Exists(SettingsFile), 60_000));
        var host = Start();
        Store.SetInt("a", 2);
        host.Quit();
        Start();
        Assert.Equal(2, Store.GetInt("a"));
    }

    [Theory]
    [InlineData("", false)]
    [InlineData("\0\0\0\0", false)]
    [InlineData("[1,2]", false)]
    [InlineData("{\"a\": \"1\", \"b\": \"tw", true)]
    [InlineData("{\"a\": \"1\", \"b\": {\"c\": 2}}", true)]
    [InlineData("{\"a\": \"1\", \"b\": \"tw\0\0\"}", true)]
    public void A_damaged_file_is_set_aside_and_what_is_whole_is_kept(string text, bool keeps)
    {
        Directory.CreateDirectory(folder);
        File.WriteAllText(SettingsFile, text);
        Assert.Equal(keeps ? 1 : null, Store.GetInt("a"));
        Assert.Null(Store.GetText("b"));
        Store.SetText("new", "value");
        Store.Flush();
        Start();
        Assert.Equal("value", Store.GetText("new"));
        if (text != "") Assert.Equal(text, File.ReadAllText(Assert.Single(Directory.GetFiles(folder, "*broken*"))));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task A_file_that_another_program_holds_is_waited_for_and_never_written_over(bool isBrief)
    {
        Store.SetInt("a", 1);
        Store.Flush();
        string text = File.ReadAllText(SettingsFile);
        var held = new FileStream(SettingsFile, FileMode.Open, FileAccess.ReadWrite, FileShare.None);
        var release = isBrief ? Task.Delay(200).ContinueWith(_ => held.Dispose()) : Task.CompletedTask;
        var host = Start();
        Assert.Equal((isBrief ? 1 : null, isBrief), (Store.GetInt("a"), Store.Obstacle == null));
        await release;
        held.Dispose();
        Store.SetInt("b", 2);
        Store.Refresh();
        Store.Flush();
        host.Quit();
        Assert.Equal(isBrief, text != File.ReadAllText(SettingsFile));
        Start();
        Assert.Equal((1, null), (Store.GetInt("a"), Store.Obstacle));
        Assert.Empty(Directory.GetFiles(folder, "*broken*"));
    }

    [Fact]
    public void What_another_game_has_saved_stays_while_a_third_program_holds_the_file()
    {
        Store.SetInt("mine", 1);
        Directory.CreateDirectory(folder);
        File.WriteAllText(SettingsFile, "{\"theirs\": \"1\"}");
        using (new FileStream(SettingsFile, FileMode.Open, FileAccess.ReadWrite, FileShare.None)) Store.Flush();
        Assert.Equal("{\"theirs\": \"1\"}", File.ReadAllText(SettingsFile));
        Store.Flush();
        Start();
        Assert.Equal((1, 1), (Store.GetInt("mine"), Store.GetInt("theirs")));
    }

    [Fact]
    public void Damage_in_the_middle_costs_only_the_lines_it_touches()
    {
        string[] names = ["a", "b", "c", "d", "e"];
        foreach (string name in names) Store.SetText(name, "value of " + name);
        Store.Flush();
        byte[] bytes = File.ReadAllBytes(SettingsFile);
        int at = bytes.AsSpan().IndexOf("value of b"u8);
        bytes.AsSpan(at, 14).Clear();                   // the end of b's line and the start of c's
        bytes[bytes.AsSpan().IndexOf("value of e"u8)] = 0xFF;
        File.WriteAllBytes(SettingsFile, bytes);
        Start();
        Assert.Equal(["value of a", null, null, "value of d", null], names.Select(Store.GetText));
        Store.Flush();
        Start();
        Assert.Equal("value of d", Store.GetText("d"));
        Assert.Single(Directory.GetFiles(folder, "*broken*"));
    }

    [Fact]
    public void Many_calls_of_Save_cause_few_writes_in_the_background()
    {
        int before = Store.WriteCount;
        var watch = Stopwatch.StartNew();
        for (int i = 0; i < 40; i++)
        {
            Store.SetInt("a", i);
            Store.Save();
            Thread.Sleep(10);                           // like a slider that is being dragged
        }
        Assert.True(SpinWait.SpinUntil(() => Store.WriteCount > before && File.ReadAllText(SettingsFile).Contains("\"39\""), 60_000));
        // On a slow machine there is time for more writes.
        Assert.InRange(Store.WriteCount - before, 1, 2 + watch.ElapsedMilliseconds / 500);
        Start();
        Assert.Equal(39, Store.GetInt("a"));
    }

    [Fact]
    public void Two_games_on_one_folder_keep_what_each_of_them_saved()
    {
        foreach (string name in new[] { "mine", "shared", "theirs" }) Store.SetText(name, "old");
        Store.Flush();
        // The other game replaces the whole file, as this one does.
        File.WriteAllText(SettingsFile, "{\"mine\": \"old\", \"shared\": \"their choice\", \"new\": \"theirs\"}");
        Store.SetText("mine", "my choice");
        Store.Flush();
        Start();
        Assert.Equal(["my choice", "their choice", null, "theirs"], new[] { "mine", "shared", "theirs", "new" }.Select(Store.GetText));
        Store.Delete("new");
        Store.Flush();
        Start();
        Assert.False(Store.Has("new"));
    }

    [Fact]
    public void A_crash_while_writing_leaves_the_old_file_whole()
    {
        Store.SetInt("a", 1);
        Store.Flush();
        File.WriteAllText(SettingsFile + ".new", "{\"a\": \"2");
        Start();
        Assert.Equal(1, Store.GetInt("a"));
    }

    [Fact]
    public void On_a_full_or_locked_disk_only_saving_fails()
    {
        Directory.CreateDirectory(SettingsFile + ".new");
        Store.SetInt("a", 1);
        Store.Flush();
        Assert.Equal(1, Store.GetInt("a"));
        Directory.Delete(SettingsFile + ".new");
        Store.Flush();
        Start();
        Assert.Equal(1, Store.GetInt("a"));
    }

    [Fact]
    public async Task What_cannot_be_replaced_is_tried_again()
    {
        // Windows replaces no file that another program reads; no system replaces a folder.
        string inTheWay = Directory.CreateDirectory(Path.Combine(folder, "photo.png")).FullName;
        var saving = Task.Run(() => Desktop.Files.Write("photo.png", [1]));
        Assert.True(SpinWait.SpinUntil(() => File.Exists(inTheWay + ".new"), 60_000));
        await Task.Delay(100);
        Directory.Delete(inTheWay);
        Assert.True(await saving);
        Assert.Equal([1], File.ReadAllBytes(inTheWay));
    }

    [Theory]
    [InlineData("photo 1.png", true)]
    [InlineData("../photo.png", false)]
    [InlineData("a/b.png", false)]
    [InlineData("C:\\x", false)]
    [InlineData("..", false)]
    [InlineData("", false)]
    public void Files_have_plain_names(string name, bool isPlain)
    {
        var files = Desktop.Files.Folder("Photos");
        if (!isPlain)
        {
            Assert.Throws<ArgumentException>(() => files.Write(name, [1]));
            return;
        }
        Assert.Null(files.Read(name));
        Assert.True(files.Write(name, [1, 2]));
        Assert.True(files.Write(name, [3]));
        Assert.Equal([3], files.Read(name)!);
        Assert.Equal([name], files.Names);
        files.Delete(name);
        Assert.False(files.Has(name));
    }
}
