using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>The page of one item: its picture, its effects, and what can be done with it.</summary>
[Window("UI/InventoryPreviewFin")]
public sealed class ItemPreviewNew : UIWindow
{
    /// <summary>Whose item it is, which decides what its button does.</summary>
    public enum previewMode { ItemPreview, Buy, Sell }

    /// <summary>The page that is open.</summary>
    public static ItemPreviewNew? current => GameWindows.Find<ItemPreviewNew>();

    /// <summary>Opens the page of an item in place of the last one.</summary>
    /// <param name="loot">Whether it still waits in the loot bag.</param>
    public static ItemPreviewNew? Open(Item item, previewMode mode = previewMode.ItemPreview, bool loot = false)
    {
        GameWindows.Close<ItemPreviewNew>();
        var page = GameWindows.Open<ItemPreviewNew>();
        page?.setup(item, mode, loot);
        return page;
    }

    public void setup(Item item, previewMode mode, bool loot) { }
}
