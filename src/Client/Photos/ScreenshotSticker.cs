using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.Photos;

/// <summary>A picture that the player has put on the photo. Pressing it shows its buttons, dragging moves it.</summary>
public sealed class ScreenshotSticker : Component, IPointerClick, IDrag
{
    const float MinSize = 10, MaxSize = 2024, Growth = 120, ScreenMargin = 20;

    static ScreenshotSticker? selected;

    /// <summary>The whole sticker, and its picture with all that belongs to it.</summary>
    [Required] public UiRect root = null!, picture = null!;
    [Required] public SceneObject selectionBorder = null!, buttonsPanel = null!;

    Vector2 nativeSize;

    /// <summary>The only one that is selected.</summary>
    public static ScreenshotSticker? Selected => selected.OrNull();

    /// <param name="sprite">The picture.</param>
    /// <param name="size">Its longer side.</param>
    /// <param name="flipped">Whether it is mirrored.</param>
    public void Setup(Sprite sprite, float size, bool flipped)
    {
        Object.Get<Image>()!.Sprite = sprite;
        nativeSize = new(sprite.Area.Width, sprite.Area.Height);
        SetSizePixels(size);
        if (flipped) FlipSticker();
    }

    /// <summary>Sets the longer side. A picture is never larger than it was drawn.</summary>
    public void SetSizePixels(float pixels)
    {
        float longer = MathF.Max(nativeSize.X, nativeSize.Y), shorter = MathF.Min(nativeSize.X, nativeSize.Y);
        if (shorter <= 0) return;
        float scale = pixels / longer, least = MinSize / shorter, most = MathF.Min(MaxSize, longer) / longer;
        picture.SizeDelta = nativeSize * (scale < least ? least : MathF.Min(scale, most));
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

    void ApplySelectionVisuals(bool on) => selectionBorder.IsActive = buttonsPanel.IsActive = on;

    public void OnPointerClick(PointerEvent e)
    {
        if (!e.IsDragging) Select();
    }

    public void OnDrag(PointerEvent e)
    {
        if (root.Parent is not UiRect area || root.RootCanvas is not { } canvas) return;
        var room = area.Size / 2 - new Vector2(ScreenMargin);
        root.Place = Vector2.Clamp(root.Place + e.Delta / canvas.Scale, -room, room);
    }

    // The buttons call these in each frame in which they are held.
    [Bindable] public void IncreaseSize() => ChangeSize(Growth * Clock.Delta);
    [Bindable] public void DecreaseSize() => ChangeSize(-Growth * Clock.Delta);
    void ChangeSize(float by) => SetSizePixels(MathF.Max(picture.Size.X, picture.Size.Y) + by);

    [Bindable] public void FlipSticker() => Transform.Scale *= new Vector3(-1, 1, 1);
    [Bindable] public void DeleteSticker() => root.Object.Destroy();
}
