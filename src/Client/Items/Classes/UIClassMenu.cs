using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>The classes that the player has learned.</summary>
[Window("UI/ClassInventory")]
public sealed class UIClassMenu : ItemWindow
{
    [Required] public ItemList list = null!;
    [Required] public TextLabel textItemCap = null!;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        FollowItems();
        Hear(PlayerInfo.MoneyUpdated, ShowListNoScrollReset);        // a reward may raise the rank of a class
        Hear(list.OnItemClicked, static item => UIClassPreview.Open((InventoryItem)item));
        showList();
        GameInput.Instance?.EnableUIMapForGamepad();
    }

    protected override void showList()
    {
        var owned = Entity.myPlayerData.playerInventory;
        list.SetTheList(owned.GetClassItems().OrderBy(static item => item.Name, NameComparer.Default).ToList());
        textItemCap.Text = $"<color=#B8B8B8>{owned.ClassCount}</color> Classes";
    }

    public override void closeClick()
    {
        GameWindows.CloseChosen();
        base.closeClick();
    }
}
