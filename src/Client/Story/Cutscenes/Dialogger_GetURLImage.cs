using Everglow.Engine.Graphics;

namespace Everglow.Story;

/// <summary>A picture from the web that stands on the stage of a cutscene.</summary>
public sealed class Dialogger_GetURLImage : Component
{
    readonly WebPicture picture = new();

    /// <summary>Raised once, with whether there is such a picture.</summary>
    public Signal<bool> OnImageLoaded { get; } = new();

    public void GetImage(string link) => picture.Load(link, found =>
    {
        // One pixel is one unit of the stage.
        if (found != null) Object.Add<SpriteRenderer>().Sprite = new(found.Texture, found.Area, found.Pivot, 1);
        OnImageLoaded.Raise(found != null);
    });

    protected override void OnDestroyed() => picture.Clear();
}
