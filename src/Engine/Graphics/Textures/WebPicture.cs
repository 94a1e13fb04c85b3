using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Platform;

namespace Everglow.Engine.Graphics;

/// <summary>A place that shows one picture from the web at a time, such as a card or a statue.</summary>
public sealed class WebPicture
{
    SharedPicture? wanted, shown;
    int changes;

    /// <summary>Loads a picture in place of the present one, which stays until then. Why one does not appear stands in the log.</summary>
    /// <param name="then">Gets it, or null if there is none, perhaps at once; not called if this place has asked for another since.</param>
    /// <param name="findPivot">Finds the sprite's pivot, on another thread; else it is the middle.</param>
    /// <param name="kept">Where the picture stays on the disk, if it should.</param>
    /// <param name="maxBytes">The size of the largest file that is loaded.</param>
    public async void Load(string address, Action<Sprite?> then, Func<Texture, Vector2>? findPivot = null, KeptPictures? kept = null,
        int maxBytes = Http.LargestReply)
    {
        var own = SharedPicture.Use(address, kept, maxBytes);
        Cancel();
        wanted = own;
        int change = changes;
        var (texture, pivot) = (await own.Loading, new Vector2(0.5f));
        try
        {
            if (texture != null && findPivot != null) pivot = await Task.Run(() => findPivot(texture));
        }
        catch (FormatException broken)
        {
            if (change == changes) Log.Warning($"the picture {address} does not appear: {broken.Message}");
            texture = null;
        }
        if (change != changes) return;
        wanted = null;
        if (texture == null)
        {
            own.Leave();
            then(null);
            return;
        }
        shown?.Leave();
        shown = own;
        then(new(texture, new(0, 0, texture.Width, texture.Height), pivot));
    }

    /// <summary>Waits for no other picture any more; the present one stays.</summary>
    public void Cancel()
    {
        changes++;
        wanted?.Leave();
        wanted = null;
    }

    /// <summary>Ends the use of the present picture too. Whoever shows pictures calls this at the end.</summary>
    public void Clear()
    {
        Cancel();
        shown?.Leave();
        shown = null;
    }

    /// <summary>Frees all pictures that nobody shows. The others are loaded anew when they are next asked for.</summary>
    public static void ForgetAll() => SharedPicture.ForgetAll();
}
