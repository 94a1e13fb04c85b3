/*
 * Loads pictures from a small local web server and checks who gets which one, how often the server
 * is asked, and what is kept on disk and in memory. The server notes each path in asked and then
 * waits for the test to supply the answer, so a test can let replies arrive late or out of order.
 * Ask writes the width of each arriving picture into seen, so pictures are told apart by their
 * size. Until runs frames while the replies are under way.
 */
using System.Collections.Concurrent;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Tests;

public sealed class WebPictureTests : IDisposable
{
    readonly Host host = new(HostOptions.Headless);
    readonly LocalWeb web;
    readonly ConcurrentQueue<string> asked = new();
    /// <summary>
    /// Used by the server's handler and by the test, whichever comes first for a path. A source
    /// takes one result only, so a new answer for the same path needs answers.Clear first.
    /// </summary>
    readonly ConcurrentDictionary<string, TaskCompletionSource<byte[]?>> answers = new();
    readonly List<string> seen = [];

    public WebPictureTests() => web = new(async (path, to) =>
    {
        asked.Enqueue(path);
        byte[]? body = await AnswerTo(path).Task;
        await LocalWeb.Send(to, body ?? [], status: body == null ? "404 Not Found" : "200 OK");
    });

    /// <summary>
    /// Forgets the pictures while the host still works, because they are shared by all places and
    /// would reach the next test.
    /// </summary>
    public void Dispose()
    {
        Do(WebPicture.ForgetAll);
        web.Dispose();
    }

    TaskCompletionSource<byte[]?> AnswerTo(string path) => answers.GetOrAdd(path, static _ => new());
    void Answer(string path, int side) => AnswerTo(path).SetResult(Texture.ToPng(new byte[side * side * 4], side, side));

    void Do(Action act)
    {
        host.Post(act);
        host.RunFrame(0.02f);
    }

    /// <summary>
    /// Gives up after 2000 rounds, at least ten seconds, and then fails through the assertion.
    /// </summary>
    void Until(Func<bool> isTrue)
    {
        for (int i = 0; i < 2000 && !isTrue(); i++)
        {
            host.RunFrame(0.02f);
            Thread.Sleep(5);
        }
        Assert.True(isTrue());
    }

    /// <summary>Asks for a picture and notes the width of what comes.</summary>
    void Ask(WebPicture place, string path, string name = "", KeptPictures? kept = null)
    {
        // A picture that fails to load arrives as null and leaves only the name, without a width.
        string address = web.AddressOf(path);
        Do(() => place.Load(address, found => seen.Add($"{name}{found?.Texture.Width}"), kept: kept));
    }

    [Fact]
    public void A_place_shows_what_it_asked_for_last_however_late_the_first_picture_comes()
    {
        var (card, closed, other) = (new WebPicture(), new WebPicture(), new WebPicture());
        Ask(card, "first", "card ");
        Ask(closed, "first", "closed ");
        Ask(other, "first", "other ");
        // Makes sure the first request is under way before the card asks for another picture.
        Until(() => asked.Contains("first"));
        Ask(card, "second", "card ");
        Do(closed.Clear);
        Answer("second", 2);
        Until(() => seen.Count == 1);
        Answer("first", 1);
        Until(() => seen.Count == 2);
        Ask(card, "first", "card ");
        // "card 1" comes within the frame of Ask, since "first" is already loaded. The cleared
        // place never hears anything.
        Assert.Equal(["card 2", "other 1", "card 1"], seen);
    }

    [Fact]
    public void A_picture_is_loaded_once_for_all_and_a_missing_one_again_when_it_is_asked_for_again()
    {
        var (one, two) = (new WebPicture(), new WebPicture());
        Ask(one, "shared", "one ");
        Ask(two, "shared", "two ");
        Answer("shared", 3);
        Until(() => seen.Count == 2);
        Do(one.Clear);
        Do(two.Clear);
        Ask(one, "shared", "again ");
        Assert.Equal(["one 3", "two 3", "again 3"], seen);
        Assert.Equal(["shared"], asked);

        AnswerTo("missing").SetResult(null);
        Ask(two, "missing");
        Until(() => seen.Count == 4);
        answers.Clear();
        Answer("missing", 4);
        Ask(two, "missing");
        Until(() => seen.Count == 5);
        Assert.Equal(["", "4"], seen[3..]);

        Do(WebPicture.ForgetAll);
        Answer("shared", 5);
        Ask(two, "shared");
        Until(() => seen.Count == 6);
        Assert.Equal("5", seen[5]);
    }

    [Fact]
    public void A_kept_picture_is_loaded_again_only_when_its_file_is_old_or_damaged()
    {
        string folder = Directory.CreateTempSubdirectory("everglow-pictures-").FullName;
        var kept = new KeptPictures(folder, TimeSpan.FromDays(30));
        void See(int requests)
        {
            // Empties the memory, so the picture has to come from the folder or the server;
            // requests is the total number of server requests so far.
            Do(WebPicture.ForgetAll);
            int before = seen.Count;
            Ask(new(), "kept", kept: kept);
            Until(() => seen.Count > before);
            Assert.Equal(("2", requests), (seen[^1], asked.Count));
            // Waits until exactly one fresh file is left. "damaged" has 7 bytes, so a length above
            // 9 shows that it was replaced, and the outdated "other.img" must be gone.
            Until(() => Directory.GetFiles(folder, "*.img") is [var file] && new FileInfo(file).Length > 9
                && File.GetLastWriteTime(file) > DateTime.Now.AddDays(-30));
        }

        Answer("kept", 2);
        See(1);
        See(1);
        string file = Directory.GetFiles(folder)[0];
        File.SetLastWriteTime(file, DateTime.Now.AddDays(-31));
        File.Copy(file, Path.Combine(folder, "other.img"));
        File.SetLastWriteTime(Path.Combine(folder, "other.img"), DateTime.Now.AddDays(-31));
        See(2);
        File.WriteAllText(file, "damaged");
        See(3);
        Directory.Delete(folder, true);
    }

    [Fact]
    public void Pictures_have_limits_of_size_alone_and_together_and_those_that_nobody_shows_make_room()
    {
        Answer("huge", 4000);
        Ask(new(), "huge");
        Until(() => seen.Count == 1);
        Answer("monstrous", 6000);
        Ask(new(), "monstrous");
        Until(() => seen.Count == 2);
        // 4000 is reduced to half, while 6000 is refused.
        Assert.Equal(["2000", ""], seen);

        seen.Clear();
        byte[] large = Texture.ToPng(new byte[2800 * 2800 * 4], 2800, 2800);
        var places = new List<WebPicture>();
        for (int i = 0; i < 12; i++)
        {
            AnswerTo($"{i}").SetResult(large);
            places.Add(new());
            Ask(places[i], $"{i}");
            Until(() => seen.Count == i + 1);
        }
        // Each picture takes 2800 * 2800 * 4 bytes, about 31 million, and its place holds on to
        // it, so later ones find no room.
        Assert.InRange(seen.Count(static width => width != ""), 5, 10);
        Do(() => places.ForEach(static place => place.Clear()));
        Ask(places[0], "11");
        Until(() => seen.Count == 13);
        Assert.Equal("2800", seen[12]);
        Do(places[0].Clear);
    }
}
