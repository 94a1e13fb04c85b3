using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>A window that lists things. Whatever changes, it shows them anew once a frame at the most.</summary>
public abstract class ItemWindow : UIWindow
{
    bool listRefreshPending;

    protected abstract void showList();

    protected void ShowListNoScrollReset() => listRefreshPending = true;

    /// <summary>Shows the list anew when the player gets, loses, puts on or takes off anything.</summary>
    protected void FollowItems()
    {
        var owned = Entity.myPlayerData.playerInventory;
        Hear(owned.itemUpdated, _ => ShowListNoScrollReset());
        Hear(owned.RefreshEquips, ShowListNoScrollReset);
    }

    protected override void OnLateUpdate()
    {
        if (!listRefreshPending) return;
        listRefreshPending = false;
        showList();
    }
}
