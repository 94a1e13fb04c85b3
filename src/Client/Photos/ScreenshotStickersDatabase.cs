using Everglow.Engine.Graphics;

namespace Everglow.Photos;

/// <summary>All stickers to choose from.</summary>
public sealed class ScreenshotStickersDatabase
{
    public List<StickerCategoryData> categories = [];
}

public sealed class StickerCategoryData
{
    public string displayName = "";
    public List<StickerData> stickers = [];
}

public sealed class StickerData
{
    /// <summary>Names its button.</summary>
    public string id = "";
    public string displayName = "";
    public Sprite? sticker;
    /// <summary>The longer side of a new one.</summary>
    public float initialSize = 100;
    public bool initiallyFlipped;
}
