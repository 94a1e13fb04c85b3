/*
 * Builds the sticker menu from the database in one pass: a view for each category and, inside it,
 * a button for each sticker. The data goes down through the Setup methods, and a click goes out
 * through ScreenshotModeManager.Instance, which spawns the chosen sticker. Buttons do nothing
 * until Setup has given them their data.
 */
using System.Numerics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Photos;

/// <summary>Fills the list of stickers when it is first opened.</summary>
public sealed class StickerPicker : Component
{
    [Required] public ScreenshotStickersDatabase StickersDatabase = null!;
    [Required] public Template StickerCategoryPrefab = null!;
    [Required] public Transform StickerCategoriesContent = null!;

    protected override void OnCreated() => LoadStickerCategories();

    void LoadStickerCategories()
    {
        foreach (var category in StickersDatabase.categories)
        {
            // A prefab without the view component still leaves its copy in the list, but without a
            // title or buttons.
            var view = StickerCategoryPrefab.Instantiate(StickerCategoriesContent).Get<StickerCategoryView>();
            view?.Setup(category.displayName, category.stickers);
        }
    }
}

/// <summary>One kind of stickers, which folds away.</summary>
public sealed class StickerCategoryView : Component
{
    [Required] public TextLabel Title = null!;
    [Required] public SceneObject StickersParent = null!, ExpandBtn = null!, CollapseBtn = null!;
    [Required] public Template StickerButtonPrefab = null!;

    public void Setup(string title, List<StickerData> stickers)
    {
        Title.Text = title;
        foreach (var sticker in stickers) StickerButtonPrefab.Instantiate(StickersParent.Transform).Get<StickerButton>()?.Setup(sticker);
    }

    [Bindable] public void Expand() => Show(true);
    [Bindable] public void Collapse() => Show(false);
    /// <summary>
    /// The two buttons are opposites: while the stickers show, only the one that collapses them is
    /// active.
    /// </summary>
    void Show(bool stickers) => (StickersParent.IsActive, ExpandBtn.IsActive, CollapseBtn.IsActive) = (stickers, !stickers, stickers);
}

/// <summary>Puts its sticker on the photo.</summary>
public sealed class StickerButton : Component
{
    [Required] public Image StickerIcon = null!;
    [Required] public TextLabel Title = null!;

    StickerData? data;

    public void Setup(StickerData it)
    {
        (data, Object.Name, Title.Text, StickerIcon.Sprite) = (it, it.id, it.displayName, it.sticker);
        // Multiplying keeps the size set in the prefab: a scale of (2, 2, 1) becomes (-2, 2, 1),
        // which mirrors the icon.
        if (it.initiallyFlipped) StickerIcon.Transform.Scale *= new Vector3(-1, 1, 1);
    }

    [Bindable]
    public void OnClicked()
    {
        if (data == null || ScreenshotModeManager.Instance is not { } mode) return;
        mode.CloseAllPanels();
        mode.SpawnSticker(data);
    }
}
