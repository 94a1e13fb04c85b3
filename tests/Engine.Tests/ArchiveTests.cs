using System.IO.Compression;
using System.Net.Sockets;
using System.Runtime.CompilerServices;
using System.Text;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Tests;

public sealed class ArchiveTests : IDisposable
{
    readonly Host host = new(HostOptions.Headless);
    readonly string folder = Directory.CreateTempSubdirectory("everglow").FullName;
    readonly string oldFolder = Archives.Folder;
    readonly LocalWeb web;
    Func<NetworkStream, Task> answer = _ => Task.CompletedTask;
    int requests;

    [ForArchives]
    sealed class Banner : Component
    {
        public Sprite? Cloth;
        public Template? Spare;
        public SceneObject? Pole;
        public Chain? Links;
    }

    public ArchiveTests()
    {
        Archives.Folder = folder;
        web = new((_, to) =>
        {
            requests++;
            return answer(to);
        });
    }

    public void Dispose()
    {
        web.Dispose();
        Archives.Folder = oldFolder;
        Directory.Delete(folder, true);
    }

    void Offer(byte[] archive) => answer = to => LocalWeb.Send(to, archive);

    static byte[] Zip(params (string Name, object Content)[] files)
    {
        var memory = new MemoryStream();
        using (var zip = new ZipArchive(memory, ZipArchiveMode.Create))
            foreach (var (name, content) in files)
            {
                using var stream = zip.CreateEntry(name).Open();
                stream.Write(content as byte[] ?? Encoding.UTF8.GetBytes((string)content));
            }
        return memory.ToArray();
    }

    static byte[] Picture(int side) => Texture.ToPng(new byte[side * side * 4], side, side);

    static byte[] Good => Zip(
        ("art/sprites.xml", "<Sprites><Page file='atlas.png'><Sprite path='cloth' area='0 0 4 2'/></Page></Sprites>"),
        ("art/atlas.png", Picture(8)),
        ("Flag.xml", "<Object><Banner Cloth='CLOTH'/></Object>"),
        ("all/Pole.xml", "<Object><Banner Cloth='cloth' Spare='flag'/></Object>"));

    ArchiveDownload Get(int version = 1, float timeout = 10) => Archives.Get(new(web.AddressOf("a.zip")), version, timeout);

    ArchiveDownload Wait(ArchiveDownload download)
    {
        const int Most = 12_000;                       // a minute, for a busy machine
        for (int i = 0; i < Most && download.Result == null && download.Error == null; i++)
        {
            host.RunFrame(0.02f);
            Thread.Sleep(5);
        }
        return download;
    }

    [Fact]
    public void A_download_that_hangs_is_requested_again()
    {
        var patience = Transfer.Patience;
        Transfer.Patience = TimeSpan.FromSeconds(0.2);
        try
        {
            answer = async to =>
            {
                if (requests > 1) await LocalWeb.Send(to, Good);
                else
                {
                    await LocalWeb.Send(to, Good[..50], Good.Length);
                    await Task.Delay(Timeout.Infinite);
                }
            };
            Assert.Null(Wait(Get()).Error);
            Assert.InRange(requests, 2, 9);
        }
        finally { Transfer.Patience = patience; }
    }

    [Fact]
    public async Task An_archive_is_downloaded_once_and_its_content_found_ignoring_case()
    {
        Offer(Good);
        var (first, second, dropped) = (Get(), Get(), Get());
        int done = 0;
        first.Done.Add(() => done++);
        dropped.Done.Add(() => done += 100);
        dropped.Cancel();
        Assert.Equal(0, done);
        Wait(first);
        Wait(second);
        Assert.Equal((null, 1, 1f, 1), (first.Error, done, first.Progress, requests));
        var archive = first.Result!;
        var flag = archive.Load<Template>("FLAG")!.Instantiate().Get<Banner>()!;
        Assert.Equal((4, 2, 8), (flag.Cloth!.Area.Width, flag.Cloth.Area.Height, flag.Cloth.Texture.Height));
        Assert.Same(archive.Load<Template>("Flag"), (await archive.LoadAsync<Template>("pole"))!.Instantiate().Get<Banner>()!.Spare);
        var all = new List<Template>();
        archive.LoadAll(all);
        Assert.Equal(["Flag", "Pole"], all.Select(template => template.Name));
        Assert.Null(archive.Load<Template>("Mast"));

        Assert.Null(Wait(Get()).Error);
        Assert.Equal(1, requests);
        Wait(Get(version: 2));
        Assert.Equal(2, requests);
        Assert.True(Archives.ClearCache());
        Wait(Get());
        Assert.Equal(3, requests);
    }

    [Fact]
    public void Referenced_templates_survive_unloading_their_archive_and_textures_can_be_destroyed_with_it()
    {
        Offer(Good);
        var archive = Wait(Get()).Result!;
        var pole = archive.Load<Template>("Pole")!;
        archive.Unload(false);
        Assert.Null(archive.Load<Template>("Pole"));
        var banner = pole.Instantiate().Get<Banner>()!;
        Assert.True(banner.Cloth!.Texture.IsAlive());
        Assert.NotNull(banner.Spare!.Instantiate().Get<Banner>()!.Cloth);

        var other = Wait(Get()).Result!;
        var cloth = other.Load<Sprite>("cloth")!;
        other.Unload(true);
        Assert.False(cloth.Texture.IsAlive());
        Assert.True(banner.Cloth.Texture.IsAlive());
    }

    static byte[] Changed(byte[] archive, Action<byte[]> change)
    {
        change(archive);
        return archive;
    }

    static byte[] HugePicture() => Changed(Picture(8), picture => picture[18] = 200);

    public static TheoryData<string, byte[], string> BadArchives => new()
    {
        { "cut", Good[..^200], "it is damaged or no archive" },
        { "no archive", "<html>"u8.ToArray(), "it is damaged or no archive" },
        { "one bit turned", Changed(Zip(("A.xml", new string('a', 4) + Guid.NewGuid())), zip => zip[45] ^= 8), "" },
        { "a way out", Zip(("../../evil.xml", "")), "it holds a file with the name '../../evil.xml'" },
        { "a whole path", Zip(("/etc/evil.xml", "")), "it holds a file with the name '/etc/evil.xml'" },
        { "a program", Zip(("run.dll", "")), "it holds 'run.dll', which is neither XML, PNG nor OGG" },
        { "the same name twice", Zip(("a.xml", ""), ("A.XML", "")), "it holds 'A.XML' twice" },
        { "too many files", Zip([.. Enumerable.Range(0, 4001).Select(i => ($"{i}.xml", (object)""))]), "it holds more than 4000 files" },
        { "a bomb", Zip(("a.xml", new byte[200 << 20]), ("b.xml", new byte[100 << 20])), "it unpacks to more than 256 MB" },
        { "a huge picture", Zip(("a.png", HugePicture())), "'a.png' in it is larger than 8192 pixels a side" },
        { "no picture", Zip(("a.png", "nothing of the kind, but long enough")), "'a.png' in it is no picture" },
    };

    [Theory]
    [MemberData(nameof(BadArchives), DisableDiscoveryEnumeration = true)]
    public void A_damaged_archive_causes_one_clear_error_and_is_not_cached(string what, byte[] archive, string error)
    {
        Offer(archive);
        var download = Get();
        int done = 0;
        download.Done.Add(() => done++);
        Wait(download);
        Assert.True(download.Result == null, what);
        Assert.StartsWith("the archive cannot be used: " + error, download.Error);
        Assert.Equal((1, 0), (done, Directory.GetFiles(folder).Length));
        Offer(Good);
        Assert.Null(Wait(Get()).Error);
    }

    static string Nested(int levels, string inside, string name = "Object") =>
        string.Concat(Enumerable.Repeat($"<{name}>", levels)) + inside + string.Concat(Enumerable.Repeat($"</{name}>", levels));

    [ForArchives]
    public sealed class Chain
    {
        public Chain? Next, Other;
    }

    /// <summary>A file, named by its number, that needs the next one.</summary>
    public static TheoryData<string, int, Func<int, string>, string> DeepFiles => new()
    {
        { "deep templates", 300, static next => Nested(190, $"<Use template='{next}'/>"), "its objects lie more than 200 levels deep. Line 1" },
        { "flat templates", 3900, static next => $"<Use template='{next}'/>", "already wait for it" },
        { "changes", 300, static next => $"<Use template='{next}'><Change id='d'><Use template='{next}'/></Change><Object id='d'/></Use>", "already wait for it" },
        { "records", 300, static next => $"<Chain>{Nested(190, $"<Next Other='{next}'/>", "Next")}</Chain>", "already wait for it" },
        { "flat records", 3900, static next => $"<Chain Next='{next}'/>", "already wait for it" },
        { "ids", 1, static _ => $"<Object><Banner Pole='#{string.Concat(Enumerable.Repeat("root/", 500_000))}x'/></Object>", "there is nothing" },
    };

    [Theory]
    [MemberData(nameof(DeepFiles), DisableDiscoveryEnumeration = true)]
    public void Files_that_need_each_other_without_end_fit_on_a_small_stack(string what, int count, Func<int, string> write, string fault)
    {
        var files = Enumerable.Range(0, count).Select(i => ($"{i}.xml", (object)write(i + 1)));
        byte[] zip = Zip([.. files, ($"{count}.xml", "<Object><Banner Links='0'/></Object>")]);
        var errors = new List<string>();
        void Hear(LogLine line) => errors.Add(line.Text);
        Log.Written.Add(Hear);
        var reader = new Thread(() => ArchiveReader.Read(new MemoryStream(zip), [], default), 512 << 10);
        reader.Start();
        reader.Join();
        Log.Written.Remove(Hear);
        Assert.True(errors.Exists(error => error.Contains(fault)), $"{what}: {string.Join("\n", errors.Take(5))}");
    }

    [Fact]
    public void All_archives_together_have_one_limit_and_unused_ones_go_first()
    {
        long most = UnpackedFile.MostBytes;
        UnpackedFile.MostBytes = 50 << 20;
        try
        {
            Offer(Zip(("a.ogg", new byte[20 << 20])));
            var kept = Load(1);
            LoadAndUnload(2);
            LoadAndUnload(3);
            var other = Load(4);
            Assert.NotNull(other);
            Assert.StartsWith("the archive cannot be used: all archives together", Wait(Get(5)).Error);
            GC.KeepAlive((kept, other));
        }
        finally { UnpackedFile.MostBytes = most; }
    }

    // In methods of their own, so that nothing on the stack still holds a download.
    [MethodImpl(MethodImplOptions.NoInlining)] Archive? Load(int version) => Wait(Get(version)).Result;
    [MethodImpl(MethodImplOptions.NoInlining)] void LoadAndUnload(int version) => Load(version)!.Unload(false);

    [Fact]
    public void Of_a_download_that_is_not_kept_only_the_files_stay_in_memory()
    {
        byte[] noise = new byte[20 << 20];
        Random.Shared.NextBytes(noise);
        Offer(Zip(("a.png", Picture(8)), ("a.ogg", noise)));
        Archives.AreKept = false;
        try
        {
            long before = GC.GetTotalMemory(true);
            var archive = Load(1)!;
            Assert.InRange(GC.GetTotalMemory(true) - before, long.MinValue, 10 << 20);
            Assert.Equal(0, archive.Load<Texture>("a")!.ReadOpacity()[0]);
        }
        finally { Archives.AreKept = true; }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Packed_pictures_lie_on_the_disk_and_not_in_memory(bool isKept)
    {
        long most = UnpackedFile.MostBytes;
        (UnpackedFile.MostBytes, Archives.AreKept) = (50 << 20, isKept);
        try
        {
            Offer(Zip(("a.png", (byte[])[.. Picture(8), .. new byte[20 << 20]])));
            var all = Enumerable.Range(1, 4).Select(Load).ToList();
            Assert.All(all, static archive => Assert.Equal(0, archive!.Load<Texture>("a")!.ReadOpacity()[0]));
            Assert.Equal(isKept ? 1 : 0, Directory.GetFiles(folder).Length);
        }
        finally { (UnpackedFile.MostBytes, Archives.AreKept) = (most, true); }
    }

    [Fact]
    public void A_server_that_fails_is_reported_and_leaves_nothing_behind()
    {
        string ErrorOf(Func<NetworkStream, Task> reply, float timeout = 10)
        {
            answer = reply;
            return Wait(Get(timeout: timeout)).Error!;
        }
        Assert.Equal("the server answered 404 Not Found", ErrorOf(to => LocalWeb.Send(to, [], status: "404 Not Found")));
        Assert.Contains("ended prematurely", ErrorOf(to => LocalWeb.Send(to, Good[..300], Good.Length)));
        Assert.Equal("it is larger than 256 MB", ErrorOf(to => LocalWeb.Send(to, [], int.MaxValue)));
        Assert.Equal("the server took too long", ErrorOf(async to =>
        {
            await to.WriteAsync("HTTP/1.1 200 OK\r\n\r\n"u8.ToArray());
            for (int i = 0; i < 100; i++, await Task.Delay(50)) await to.WriteAsync(new byte[100]);
        }, 0.3f));
        Assert.Equal("only web addresses can be loaded", Wait(Archives.Get(new("file:///etc/passwd"), 1)).Error);
        Assert.Empty(Directory.GetFiles(folder));
    }

    [Fact]
    public void A_new_version_replaces_the_old_one_on_the_disk()
    {
        Offer(Good);
        ArchiveDownload Named(int version, string name) => Wait(Archives.Get(new(web.AddressOf($"{version}/a.zip")), version, 10, name));
        Named(1, "a");
        Named(1, "b");
        Named(2, "a");
        Assert.Equal((3, 2), (requests, Directory.GetFiles(folder).Length));
        Named(2, "a");
        Assert.Equal(3, requests);
    }

    [Fact]
    public void Only_what_was_used_last_stays_on_the_disk()
    {
        long most = Archives.MostKept;
        Archives.MostKept = Good.Length * 2;
        try
        {
            Offer(Good);
            void Use(int number) => Wait(Archives.Get(new(web.AddressOf($"{number}.zip")), 1));
            Use(0);
            // As on most systems, where reading a file changes nothing on the same day.
            string first = Directory.GetFiles(folder).Single();
            File.SetLastWriteTimeUtc(first, DateTime.UtcNow.AddHours(-3));
            File.SetLastAccessTimeUtc(first, DateTime.UtcNow.AddHours(-2));
            foreach (int next in (int[])[1, 0, 2, 0, 3]) Use(next);
            Assert.Equal((4, 2), (requests, Directory.GetFiles(folder).Length));
            Assert.True(File.Exists(first));
        }
        finally { Archives.MostKept = most; }
    }

    [Fact]
    public void With_a_full_disk_downloads_are_used_from_memory_and_that_is_told_once()
    {
        string file = Path.Combine(folder, "file");
        File.WriteAllText(file, "");
        Archives.Folder = Path.Combine(file, "archives");          // can never exist
        int told = 0;
        void Hear(string why) => told++;
        Archives.CannotBeKept.Add(Hear);
        try
        {
            Offer(Good);
            for (int i = 0; i < 2; i++) Assert.NotNull(Wait(Get()).Result!.Load<Template>("flag"));
            Assert.Equal((2, 1), (requests, told));
        }
        finally { Archives.CannotBeKept.Remove(Hear); }
    }

    [Fact]
    public void Partial_downloads_of_a_killed_game_are_deleted_with_the_next_download()
    {
        string old = Path.Combine(folder, "old.zip.part"), other = Path.Combine(folder, "other.zip.part");
        File.WriteAllText(old, "");
        File.WriteAllText(other, "another game is writing it");
        File.SetLastWriteTimeUtc(old, DateTime.UtcNow.AddDays(-1));
        Offer(Good);
        Assert.Null(Wait(Get()).Error);
        Assert.Equal((false, true), (File.Exists(old), File.Exists(other)));
    }

    [Fact]
    public void A_cached_archive_that_was_damaged_on_the_disk_is_downloaded_again()
    {
        Offer(Good);
        Wait(Get());
        string kept = Directory.GetFiles(folder).Single();
        File.WriteAllBytes(kept, Good[..100]);
        Assert.Null(Wait(Get()).Error);
        Assert.Equal((2, Good.Length), (requests, new FileInfo(kept).Length));
    }

    [Fact]
    public void Pictures_are_read_again_from_a_deleted_archive_and_a_damaged_one_never_shows_others()
    {
        static byte[] Shade(byte alpha) => Zip(("a.png", Texture.ToPng([0, 0, 0, alpha], 1, 1)));
        Texture Load(byte alpha, int version)
        {
            Offer(Shade(alpha));
            return Wait(Get(version)).Result!.Load<Texture>("a")!;
        }
        var deleted = Load(100, 1);
        Assert.True(Archives.ClearCache());
        var other = Load(200, 1);
        Assert.Equal((100, 200), (deleted.ReadOpacity()[0], other.ReadOpacity()[0]));

        if (OperatingSystem.IsWindows()) return;                   // nobody can write into an open file there
        File.WriteAllBytes(Directory.GetFiles(folder).Single(), Shade(50));
        Assert.Throws<FormatException>(other.ReadOpacity);
        File.WriteAllBytes(Directory.GetFiles(folder).Single(), []);
        Assert.Throws<FormatException>(other.ReadOpacity);
    }
}
