using Everglow.Engine.Ui;

namespace Everglow.Photos;

/// <summary>Puts the picture of its tile on the photo.</summary>
public sealed class StickerButton : Component
{
    /// <summary>The longer side of the sticker.</summary>
    public float initialSize = 160;
    public bool initiallyFlipped;

    protected override void OnCreated() => Object.Get<Button>()!.Clicked.Add(() =>
    {
        if (ScreenshotModeManager.Instance is not { } mode || Object.Find("Icon")!.Get<Image>()!.Sprite is not { } sprite) return;
        mode.CloseAllPanels();
        if (mode.stickerPrefab.Instantiate(mode.stickersParent.Transform).GetBelow<ScreenshotSticker>() is not { } made) return;
        made.Setup(sprite, initialSize, initiallyFlipped);
        made.Select();
    });
}

/// <summary>One kind of stickers, which folds away.</summary>
public sealed class StickerCategoryView : Component
{
    [Required] public SceneObject stickers = null!, expand = null!, collapse = null!;

    [Bindable]
    public void Expand(bool on) => (stickers.IsActive, expand.IsActive, collapse.IsActive) = (on, !on, on);
}
