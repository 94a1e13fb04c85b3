using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Photos;

namespace Everglow.Client.Tests.Photos;

/// <summary>Pictures on phones that are older, refuse, or fail.</summary>
public sealed class GalleryTests : IDisposable
{
    sealed class Phone(int level, string fault) : IAndroidPictures
    {
        public List<string> Done { get; } = [];
        public int ApiLevel => level;
        public bool DeclaresStorage => true;
        public bool MayStore => fault != "refused";
        public void AskToStore(Action answered) => answered();
        public string? PublicFolder => fault == "nowhere" ? null : Path.Combine(Folders.Data, "Public");
        public string? Register(string file) => "content://old";
        public string? Insert(string name, string folder) => fault == "full" ? null : "content://new";
        public void Write(string address, byte[] png)
        {
            if (fault == "broken") throw new IOException("MediaStore gave no output stream.");
            Done.Add("write");
        }
        public void Publish(string address) => Done.Add("publish");
        public void Delete(string address) => Done.Add("delete");
        public bool HasShareTarget => false;
        public void Share(string address, string title) => Done.Add(title);
    }

    readonly string folder = Directory.CreateTempSubdirectory("everglow-photos-").FullName, before = Folders.Data;
    readonly IAndroidPictures? device = AndroidScreenshotShare.Device;

    public GalleryTests() => Folders.Data = folder;

    public void Dispose()
    {
        (Folders.Data, AndroidScreenshotShare.Device) = (before, device);
        Directory.Delete(folder, true);
    }

    [Fact]
    public void A_photo_has_no_holes_where_something_is_half_transparent()
    {
        var host = new Host(new(HostMode.Offscreen, 40, 30));
        new SceneObject("Main Camera") { Tag = "MainCamera" }.Add<Camera>().Transform.Position = new(0, 0, -10);
        var glass = new SceneObject("glass").Add<SpriteRenderer>();
        var texture = new Texture(4, 4, false);
        texture.Write(new(0, 0, 4, 4), Enumerable.Repeat((byte)128, 4 * 4 * 4).ToArray());
        (glass.Sprite, glass.Material) = (new(texture, new(0, 0, 4, 4), new(0.5f), 1), new() { Blend = Blend.Replace });
        var photos = Photographer.ScreenshotFolder;
        const int Taken = 3;                       // most of them in the same second
        for (int i = 0; i < Taken; i++)
        {
            string? last = Photographer.LastScreenshotPath;
            host.Post(Photographer.TakeScreenShot);
            for (int frames = 0; Photographer.LastScreenshotPath == last; frames++)
            {
                Assert.InRange(frames, 0, 10_000);
                host.RunFrame(0.02f);
                Thread.Sleep(1);
            }
        }
        Assert.Equal(Taken, photos.Names.Count);
        Assert.All(photos.Names, name => Assert.All(Texture.Decode(photos.Read(name)!).ReadOpacity(), static it => Assert.Equal(255, it)));
    }

    [Theory]
    [InlineData(34, "", "Pictures/Album/a.png", "content://new", null, "write publish")]
    [InlineData(34, "full", "Screenshots/a.png", null, "MediaStore refused the image.", "")]
    [InlineData(34, "broken", "Screenshots/a.png", null, "MediaStore gave no output stream.", "delete")]
    [InlineData(28, "", "Public/Album/a.png", "content://old", null, "")]
    [InlineData(28, "refused", "Screenshots/a.png", null, "Storage permission not granted.", "")]
    [InlineData(28, "nowhere", "Screenshots/a.png", null, "No public Pictures directory.", "")]
    public void What_the_gallery_does_not_take_stays_with_the_game(
        int level, string fault, string place, string? address, string? error, string done)
    {
        var phone = new Phone(level, fault);
        AndroidScreenshotShare.Device = phone;
        var result = AndroidScreenshotShare.SaveToGallery([1], "a.png", "Album");
        Assert.Equal((true, address, error, done), (result.Saved, result.ContentUri, result.Error, string.Join(' ', phone.Done)));
        Assert.EndsWith(place, result.DisplayPath);
    }

    [Theory]
    [InlineData(34, "content://new", null)]
    [InlineData(29, "content://new", "No app on this device can receive images.")]
    [InlineData(34, "", "This screenshot isn't in the gallery, so it can't be shared.")]
    public void Sharing_says_why_it_does_not_work(int level, string address, string? error)
    {
        var phone = new Phone(level, "");
        AndroidScreenshotShare.Device = phone;
        Assert.Equal((error == null, error), (AndroidScreenshotShare.Share(address, "", out string? told), told));
        Assert.Equal(error == null ? ["Share screenshot"] : [], phone.Done);
    }
}
