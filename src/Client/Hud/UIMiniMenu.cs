using Everglow.AudioFx;
using Everglow.Core.Util;
using Everglow.Ui.Windows;

namespace Everglow.Hud;

/// <summary>The row of buttons that open the player's windows.</summary>
public sealed class UIMiniMenu : Singleton<UIMiniMenu>
{
    /// <summary>Only staff sees the shop so far.</summary>
    public SceneObject? iapShopButton;
    public int iapShopAccessLevel = 40;
    float nextRestTime;

    /// <summary>Not while somebody talks to the player.</summary>
    static bool CanOpen(out UIWindowManager windows) => (windows = UIWindowManager.instance!) != null && !Apop.IsActive;

    [Bindable]
    public void OpenInventory()
    {
        if (!CanOpen(out var windows)) return;
        if (windows.InventoryInstance is { } open)
        {
            open.Destroy();
            windows.InventoryInstance = null;
            return;
        }
        HUDCanvas.CloseAllWindows(true);
        windows.ShowInventory();
        AudioManager.Play("SFX_Inventory_Open");
    }

    /// <summary>The sheet stands beside the other windows, so it is closed by itself.</summary>
    [Bindable]
    public void OpenYourHero()
    {
        if (!CanOpen(out var windows)) return;
        var open = windows.newCharacterScreenInstance;
        HUDCanvas.CloseAllWindows(true);
        if (open == null) windows.ShowNewCharacterScreen();
        else open.Destroy();
    }

    [Bindable]
    public void OpenQuests()
    {
        if (!CanOpen(out var windows)) return;
        bool isOpen = windows.QuestsInstance is { IsActive: true };
        HUDCanvas.CloseAllWindows(true);
        if (!isOpen) windows.ShowQuest();
    }

    /// <summary>Sits down to rest; the server hears of it once a second at most.</summary>
    [Bindable]
    public void OpenRest()
    {
        if (Apop.IsActive || Clock.Unscaled < nextRestTime) return;
        nextRestTime = Clock.Unscaled + 1;
        Tellum.Instance?.sendRequest(new RequestEmote("Em_Rest"));
        Tellum.Instance?.sendRequest(new Request { Cmd = "rest" });
    }

    /// <summary>Goes home, or where one can buy a home.</summary>
    [Bindable]
    public void OpenHouse()
    {
        int equipped = Entity.myPlayerData.Info?.EquippedHouseItemID ?? -1;
        var house = equipped < 1 ? null : Entity.myPlayerData.houseItems.Find(item => item.ID == equipped);
        if (equipped < 1) RedirectToBuyHouse("You have no house yet. Talk to the house vendor to buy one, then equip it.");
        else if (house is { MobileCompatibility: 1 }) Tellum.Instance?.sendRequest(new RequestHouse());
        else RedirectToBuyHouse("This house has not been converted yet. Talk to the house vendor to buy another one, then equip it.");
    }

    public static void RedirectToBuyHouse(string message)
    {
        (UIMessageBox.Title, UIMessageBox.Message) = ("No House", message);
        UIMessageBox.OnClosed = static () =>
        {
            UIMessageBox.OnClosed = null;
            Area.moveToArea("buyhouse");
        };
        UIManager.ChangeState("Message");
    }

    [Bindable] public void OpenClassInventory() => SayLater("classes");
    [Bindable] public void OpenPatterns() => SayLater("patterns");
    [Bindable] public void OpenHouseInventory() => SayLater("house items");
    [Bindable] public void OpenIAPShop() => SayLater("premium shop");

    static void SayLater(string window) => Log.Info($"The window of {window} does not open yet");

    bool CanUseIAPShop() => Entity.mainPlayer?.hasAccess(iapShopAccessLevel) == true;

    public void RefreshAccessButtons()
    {
        if (iapShopButton.IsAlive()) iapShopButton.IsActive = CanUseIAPShop();
    }

    protected override void OnEnabled() => RefreshAccessButtons();

    [Bindable]
    public void OpenMap()
    {
        if (!CanOpen(out var windows)) return;
        HUDCanvas.CloseAllWindows(true);
        windows.ShowMap();
    }

    [Bindable]
    public void OpenOptions()
    {
        if (!CanOpen(out var windows)) return;
        HUDCanvas.CloseAllWindows(true);
        windows.ShowOptions();
    }
}
