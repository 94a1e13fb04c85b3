using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>Shows for a moment what was found.</summary>
[Window("UI/itemDrop")]
public sealed class itemDrop : UIWindow
{
    const float Shown = 6;

    [Required] public TextLabel itemName = null!, itemType = null!;

    public static void showDrop(Item item)
    {
        GameWindows.Close<itemDrop>();
        if (GameWindows.Open<itemDrop>() is not { } notice) return;
        (notice.itemName.Text, notice.itemType.Text) = (item.Name ?? "", item.ItemType.ToString());
        notice.Object.Destroy(Shown);
    }
}
