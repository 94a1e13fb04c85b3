using Everglow.Assets;
using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Items;

namespace Everglow.Houses;

/// <summary>One of the player's houses, or all his pieces of one kind of furniture.</summary>
public sealed class InventoryListItemHouse : Component
{
    [Required] public TextLabel itemName = null!, quantity = null!;
    [Required] public SceneObject count = null!;
    [Required] public Image thumbnail = null!;
    /// <summary>Shown in place of a picture.</summary>
    [Required] public SceneObject noPreview = null!;
    /// <summary>Marks the house that he lives in, and furniture that is in use.</summary>
    [Required] public SceneObject equipped = null!;

    readonly WebPicture likeness = new();
    AssetBundleLoader? loader;

    [CodeOnly] public HouseItem? thing { get; private set; }
    /// <summary>Whether it can appear in a room at once.</summary>
    public bool IsLoaded => thumbnail.Object.IsActive;

    /// <summary>Shows another thing, or the same one after a change.</summary>
    /// <param name="item">Null leaves the place empty.</param>
    public void Show(HouseItem? item)
    {
        Object.IsActive = item != null;
        if (item != null)
        {
            int placed = HouseItemManager.Instance?.GetPlacedCount(item.ID) ?? 0;
            itemName.Text = item.Name ?? "";
            quantity.Text = HouseItemManager.IsEditMode ? $"{placed} / {item.Quantity}" : $"{item.Quantity}";
            (count.IsActive, equipped.IsActive) = (item.ItemType != iType.House, item.Equipped || placed > 0);
        }
        bool isSame = item?.ID == thing?.ID;
        thing = item;
        if (!isSame) LoadPreviewAsync();
    }

    /// <summary>Loads its art. By the time it has come, the place may show another thing.</summary>
    async void LoadPreviewAsync()
    {
        Clear();
        ShowThumbnail(thing is { ItemType: iType.House } house ? ItemLine.PictureOf(house) : null);
        if (thing is not { Bundle: not null } item || item.ItemType == iType.House) return;
        var ticket = loader = new(item.Bundle);
        bool isThere = await ticket.LoadAsync();
        if (ticket != loader || !isThere || ticket.getGameObject(item.PrefabName) is not { } art) return;
        var it = art.Instantiate(active: false);
        ShowThumbnail(it.GetBelow<SpriteRenderer>(true)?.Sprite);
        it.Destroy();
        if (int.TryParse(item.StatueCid, out int character)) StatuePictures.RequestPreviewSprite(likeness, character, ShowThumbnail);
    }

    [Bindable] public void Clicked() => Object.GetAbove<UIHouseMenu>()?.OnItemClicked(this);

    void ShowThumbnail(Sprite? sprite)
    {
        thumbnail.Sprite = sprite;
        (thumbnail.Object.IsActive, noPreview.IsActive) = (sprite != null, sprite == null);
    }

    void Clear()
    {
        loader?.Dispose();
        loader = null;
        likeness.Clear();
    }

    protected override void OnDestroyed() => Clear();
}
