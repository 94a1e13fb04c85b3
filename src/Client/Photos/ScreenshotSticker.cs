using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.Photos;

/// <summary>A picture that the player has put on the photo. Pressing it shows its buttons, dragging moves it.</summary>
public sealed class ScreenshotSticker : Component, IPointerClick, IDrag
{
    static ScreenshotSticker? selected;

    /// <summary>The whole sticker, and its picture with all that belongs to it.</summary>
    [Required] public UiRect rootRect = null!, stickerRect = null!;
    [Required] public Image stickerIcon = null!;
    [Required] public SceneObject selectionBorder = null!;
    [Required] public PhotoTools buttonsPanel = null!;
    /// <summary>Of the shorter and of the longer side.</summary>
    public float minSizePixels = 10, maxSizePixels = 2024;
    /// <summary>For each second in which a button is held.</summary>
    public float growth = 120;
    /// <summary>How far its middle stays away from the edge of the screen.</summary>
    public float screenMargin = 20;
    /// <summary>Between the picture and its buttons.</summary>
    public float gap = 22;

    Vector2 nativeSize;

    /// <summary>The only one that is selected.</summary>
    public static ScreenshotSticker? Selected => selected.OrNull();

    /// <param name="picture">What it shows.</param>
    /// <param name="size">Its longer side.</param>
    /// <param name="flipped">Whether it is mirrored.</param>
    public void Setup(Sprite picture, float size, bool flipped)
    {
        stickerIcon.Sprite = picture;
        nativeSize = new(picture.Area.Width, picture.Area.Height);
        SetSizePixels(size);
        if (flipped) FlipSticker();
    }

    /// <summary>Sets the longer side. A picture is never larger than it was drawn.</summary>
    public void SetSizePixels(float pixels)
    {
        float longer = MathF.Max(nativeSize.X, nativeSize.Y), shorter = MathF.Min(nativeSize.X, nativeSize.Y);
        if (shorter <= 0) return;
        float scale = pixels / longer, least = minSizePixels / shorter, most = MathF.Min(maxSizePixels, longer) / longer;
        stickerRect.SizeDelta = nativeSize * (scale < least ? least : MathF.Min(scale, most));
    }

    public void Select()
    {
        if (Selected == this)
        {
            Deselect();
            return;
        }
        DeselectStickerIfAny();
        selected = this;
        ApplySelectionVisuals(true);
    }

    void Deselect()
    {
        selected = null;
        ApplySelectionVisuals(false);
    }

    public static void DeselectStickerIfAny() => Selected?.Deselect();

    void ApplySelectionVisuals(bool on) => selectionBorder.IsActive = buttonsPanel.Object.IsActive = on;

    protected override void OnLateUpdate()
    {
        if (Selected != this) return;
        var reach = stickerRect.Size / 2 + new Vector2(gap);
        buttonsPanel.StandBy(Rect.FromCorners(rootRect.Place - reach, rootRect.Place + reach), rootRect.Place);
    }

    public void OnPointerClick(PointerEvent e) => Select();

    public void OnDrag(PointerEvent e)
    {
        if (rootRect.Parent is not UiRect area || rootRect.RootCanvas is not { } canvas) return;
        buttonsPanel.Follow();
        var room = area.Size / 2 - new Vector2(screenMargin);
        rootRect.Place = Vector2.Clamp(rootRect.Place + e.Delta / canvas.Scale, -room, room);
    }

    // The buttons call these in each frame in which they are held.
    [Bindable] public void IncreaseSize() => ChangeSize(growth * Clock.Delta);
    [Bindable] public void DecreaseSize() => ChangeSize(-growth * Clock.Delta);
    void ChangeSize(float by) => SetSizePixels(MathF.Max(stickerRect.Size.X, stickerRect.Size.Y) + by);

    [Bindable] public void FlipSticker() => stickerIcon.Transform.Scale *= new Vector3(-1, 1, 1);
    [Bindable] public void DeleteSticker() => rootRect.Object.Destroy();
}
