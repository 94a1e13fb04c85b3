using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>The classes that the player has learned.</summary>
[Window("UI/ClassInventory")]
public sealed class UIClassMenu : ItemWindow
{
    [Required] public ItemList il = null!;
    [Required] public TextLabel itemCountText = null!;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        FollowItems();
        Hear(PlayerInfo.MoneyUpdated, ShowListNoScrollReset);        // a reward may raise the rank of a class
        Hear(il.OnItemClicked, static item => UIClassPreview.Open((InventoryItem)item));
        showList();
    }

    protected override void showList()
    {
        var owned = Entity.myPlayerData.playerInventory;
        il.SetTheList(owned.GetClassItems().OrderBy(static item => item.Name, NameComparer.Default).ToList());
        itemCountText.Text = $"<color=#B8B8B8>{owned.ClassCount}</color> Classes";
    }

    public override void closeClick()
    {
        GameWindows.CloseChosen();
        base.closeClick();
    }
}
