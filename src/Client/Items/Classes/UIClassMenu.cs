using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>The classes that the player has learned.</summary>
[Window("UI/ClassInventory")]
public sealed class UIClassMenu : UIWindow
{
    [Required] public ItemList list = null!;
    [Required] public TextLabel textItemCap = null!;

    bool listRefreshPending;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        var owned = Entity.myPlayerData.playerInventory;
        Hear(owned.itemUpdated, _ => listRefreshPending = true);
        Hear(owned.RefreshEquips, () => listRefreshPending = true);
        Hear(PlayerInfo.MoneyUpdated, () => listRefreshPending = true);        // a reward may raise the rank of a class
        Hear(list.Chosen, static item => UIClassPreview.Open((InventoryItem)item));
        ShowList();
        GameInput.Instance?.EnableUIMapForGamepad();
    }

    void ShowList()
    {
        listRefreshPending = false;
        var owned = Entity.myPlayerData.playerInventory;
        list.SetTheList(owned.GetClassItems().OrderBy(static item => item.Name, NameComparer.Default).ToList());
        textItemCap.Text = $"<color=#B8B8B8>{owned.ClassCount}</color> Classes";
    }

    protected override void OnLateUpdate()
    {
        if (listRefreshPending) ShowList();
    }

    public override void closeClick()
    {
        GameWindows.CloseChosen();
        base.closeClick();
    }
}
