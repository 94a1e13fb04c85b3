namespace Everglow.Photos;

/// <summary>Puts pictures into an Android phone's gallery, and shares them.</summary>
public static class AndroidScreenshotShare
{
    /// <param name="Saved">Whether the picture is stored anywhere.</param>
    /// <param name="DisplayPath">Where it is, for the player.</param>
    /// <param name="ContentUri">Its address in the gallery; null if it is not there.</param>
    /// <param name="Error">Why the gallery has not taken it.</param>
    public readonly record struct SaveResult(bool Saved, string? DisplayPath = null, string? ContentUri = null, string? Error = null)
    {
        public bool CanShare => Saved && !string.IsNullOrEmpty(ContentUri);
    }

    const string LogPrefix = "[ScreenshotShare] ";
    /// <summary>The first systems that keep pictures unseen until they are published, and that hide which apps there are.</summary>
    const int ScopedStorageApi = 29, PackageVisibilityApi = 30;
    /// <summary>Seconds for the player's answer.</summary>
    const float LegacyPermissionTimeout = 20;

    /// <summary>The phone; null on others.</summary>
    public static IAndroidPictures? Device { get; set; }

    public static bool IsSupported => Platform.isAndroid;

    public static bool NeedsLegacyStoragePermission => Device is { ApiLevel: < ScopedStorageApi, DeclaresStorage: true, MayStore: false };

    /// <summary>
    /// Asks the player for access to the shared storage, where that is needed. Without it, or without an answer, pictures stay in the game.
    /// </summary>
    public static async Task RequestLegacyStoragePermission()
    {
        if (!NeedsLegacyStoragePermission) return;
        var answer = new TaskCompletionSource();
        Device!.AskToStore(() => answer.TrySetResult());
        await Task.WhenAny(answer.Task, Task.Delay(TimeSpan.FromSeconds(LegacyPermissionTimeout)));
    }

    /// <summary>Stores a picture in an album of the gallery, or else with the game. Never throws.</summary>
    public static SaveResult SaveToGallery(byte[] png, string fileName, string albumName)
    {
        if (png.Length == 0) return new(false, Error: "The screenshot came back empty.");
        string? reason;
        try
        {
            var result = Device == null ? new(false, Error: "No Android activity.")
                : Device.ApiLevel < ScopedStorageApi ? SaveFile(Device, png, fileName, albumName)
                : SaveEntry(Device, png, fileName, albumName);
            if (result.Saved) return result;
            reason = result.Error;
        }
        catch (Exception error)
        {
            Log.Warning($"{LogPrefix}gallery save failed: {error}");
            reason = error.Message;
        }
        try { return new(true, Photographer.Save(png, fileName), Error: reason); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{LogPrefix}app-storage save failed: {error}");
            return new(false, Error: reason);
        }
    }

    static SaveResult SaveFile(IAndroidPictures device, byte[] png, string fileName, string albumName)
    {
        if (!device.MayStore) return new(false, Error: "Storage permission not granted.");
        if (device.PublicFolder is not { } pictures) return new(false, Error: "No public Pictures directory.");
        string file = Path.Combine(Directory.CreateDirectory(Path.Combine(pictures, albumName)).FullName, fileName);
        File.WriteAllBytes(file, png);
        return new(true, file, device.Register(file));
    }

    static SaveResult SaveEntry(IAndroidPictures device, byte[] png, string fileName, string albumName)
    {
        string folder = "Pictures/" + albumName;
        if (device.Insert(fileName, folder) is not { } address) return new(false, Error: "MediaStore refused the image.");
        try { device.Write(address, png); }
        catch
        {
            try { device.Delete(address); }
            catch (Exception error) { Log.Warning($"{LogPrefix}couldn't clean up the pending MediaStore row: {error.Message}"); }
            throw;
        }
        device.Publish(address);
        return new(true, $"{folder}/{fileName}", address);
    }

    /// <summary>Opens the phone's list of apps for a picture of the gallery. Never throws.</summary>
    /// <returns>False with the reason if it does not open.</returns>
    public static bool Share(string contentUri, string chooserTitle, out string? error)
    {
        error = contentUri == "" ? "This screenshot isn't in the gallery, so it can't be shared."
            : Device == null ? "No Android activity."
            : Device is { ApiLevel: < PackageVisibilityApi, HasShareTarget: false } ? "No app on this device can receive images." : null;
        if (error != null) return false;
        try
        {
            Device!.Share(contentUri, chooserTitle == "" ? "Share screenshot" : chooserTitle);
            return true;
        }
        catch (Exception failure)
        {
            Log.Warning($"{LogPrefix}share failed: {failure}");
            error = failure.Message;
            return false;
        }
    }
}
