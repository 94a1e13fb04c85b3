using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Ui;

namespace Everglow.Photos;

/// <summary>Takes pictures of the game, and stores them.</summary>
static class Photographer
{
    const string AndroidAlbumName = "VynEverglow", Failure = "Couldn't save the screenshot";

    static bool capturing;

    public static FileFolder ScreenshotFolder => Desktop.Files.Folder("Screenshots");
    /// <summary>Where the newest picture lies.</summary>
    public static string? LastScreenshotPath { get; private set; }

    /// <summary>Stores what the player sees; in photo mode without its controls, and without all that lies over the world.</summary>
    public static async void TakeScreenShot()
    {
        if (capturing) return;
        capturing = true;
        try
        {
            if (AndroidScreenshotShare.IsSupported) await AndroidScreenshotShare.RequestLegacyStoragePermission();
            if (Capture() is not { } picture) Toaster.Toast(Failure + ".");
            else if (AndroidScreenshotShare.IsSupported) await SaveCaptureAndroid(picture);
            else await SaveCapture(picture);
        }
        catch (Exception error)
        {
            Log.Warning($"{Failure}: {error}");
            // What the system says names folders, and says little to a player.
            Toaster.Toast(Failure + (error is IOException or UnauthorizedAccessException ? ": your disk is full or protected." : "."));
        }
        finally { capturing = false; }
    }

    /// <summary>The colours of a picture, the lowest row first.</summary>
    sealed record Pixels(byte[] All, int Width, int Height)
    {
        public byte[] ToPng()
        {
            // What was drawn with transparent edges would leave holes.
            for (int i = 3; i < All.Length; i += 4) All[i] = 255;
            return Texture.ToPng(All, Width, Height);
        }
    }

    static Pixels? Capture()
    {
        var picture = ScreenshotModeManager.IsActive ? ScreenshotModeManager.Instance!.Photograph() : Screen.Photograph(false);
        if (picture == null) return null;
        var pixels = new Pixels(new byte[picture.Width * picture.Height * 4], picture.Width, picture.Height);
        picture.Read(new(0, 0, picture.Width, picture.Height), pixels.All);
        picture.Destroy();
        return pixels;
    }

    static async Task SaveCapture(Pixels picture)
    {
        LastScreenshotPath = await Task.Run(() => Save(picture.ToPng(), FreeName()));
        Toaster.Toast("Saved at " + LastScreenshotPath);
    }

    static async Task SaveCaptureAndroid(Pixels picture)
    {
        var result = await Task.Run(() => AndroidScreenshotShare.SaveToGallery(picture.ToPng(), FreeName(), AndroidAlbumName));
        if (!result.Saved)
        {
            Toaster.Toast(Failure + ".");
            return;
        }
        LastScreenshotPath = result.DisplayPath;
        if (!result.CanShare) Toaster.Toast("Saved at " + result.DisplayPath);
        else if (!AndroidScreenshotShare.Share(result.ContentUri!, "Share screenshot", out string? error))
            Toaster.Toast(string.IsNullOrEmpty(error) ? "Couldn't open the share menu." : error);
    }

    /// <summary>Stores a picture among the player's own files.</summary>
    /// <returns>Its place.</returns>
    public static string Save(byte[] png, string name)
    {
        ScreenshotFolder.Save(name, png);
        return Path.Combine(ScreenshotFolder.Path, name);
    }

    /// <summary>The time; a second picture of the same second gets a number.</summary>
    static string FreeName()
    {
        string time = $"VynE_{DateTime.Now:yyyy-MM-dd_HH-mm-ss}", name = time + ".png";
        for (int i = 2; ScreenshotFolder.Has(name); i++) name = $"{time}_{i}.png";
        return name;
    }
}
