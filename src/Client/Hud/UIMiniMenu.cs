using Everglow.Audio;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Social;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Hud;

/// <summary>The row of buttons that open the player's windows.</summary>
public sealed class UIMiniMenu : Singleton<UIMiniMenu>
{
    const int DevApop = 51;
    const float RestGap = 1;
    const string BuyHouseHint = "You have no house yet, so off to the house vendor: talk to him to buy one, and put it to use.";
    const string OldHouseHint =
        "This house has not been rebuilt yet, so off to the house vendor: talk to him to buy another one, and put it to use.";

    public SceneObject? iapShopButton, furnitureButton;
    /// <summary>Holds the rarely needed buttons.</summary>
    [Required] public UIMovementTransform drawer = null!;

    float nextRestTime;
    int wantedApop;

    protected override void OnEnabled()
    {
        Hear(Player.AccessChanged, RefreshAccessButtons);
        RefreshAccessButtons();
        if (PhonePlace.IsPhone) Hear(GameHold.Changed, _ => CloseDrawer());
    }

    /// <summary>Closes the drawer, which covers the followed quest on a phone, once the player opens a window or goes elsewhere.</summary>
    void CloseDrawer()
    {
        if (GameHold.Has(Held.Joystick | Held.Keys)) drawer.Show();
    }

    /// <summary>Not while a dialog is open.</summary>
    static bool CanOpen(out UIWindowManager windows)
    {
        windows = UIWindowManager.instance!;
        if (windows == null || Apop.IsActive) return false;
        UIChat.CallMobileChat();
        return true;
    }

    public static bool CanUseIAPShop() => Entity.mainPlayer?.hasAccess(Access.Tester) == true;

    public void RefreshAccessButtons()
    {
        Offer(furnitureButton, "UI/HouseInventory", true);
        Offer(iapShopButton, "UI/IAPShop/IAP Shop Window", CanUseIAPShop());
    }

    static void Offer(SceneObject? button, string window, bool isAllowed)
    {
        if (button.IsAlive()) button.IsActive = isAllowed && GameWindows.Works(window);
    }

    /// <summary>Opens a window in place of the others, or closes it.</summary>
    static void Toggle(Func<UIWindowManager, SceneObject?> window, Action<UIWindowManager> show)
    {
        if (!CanOpen(out var windows)) return;
        if (window(windows) is { } open)
        {
            GameWindows.Close(open);
            return;
        }
        GameWindows.CloseAll(true);
        show(windows);
    }

    /// <summary>The same for a window that is known by its template only.</summary>
    [Bindable]
    public void Open(string window)
    {
        if (Library.Load<Template>(window) is { } kind)
            Toggle(_ => GameWindows.Find(kind) is { IsActive: true } open ? open : null, _ => GameWindows.Show(kind));
    }

    [Bindable]
    public void OpenInventory() => Toggle(static windows => windows.InventoryInstance, static windows =>
    {
        windows.ShowInventory();
        AudioManager.Play("SFX_Inventory_Open");
    });

    [Bindable] public void OpenPatterns() => Open("UI/Patterns");

    /// <summary>Opens the loot bag with the inventory, or closes what is open of them.</summary>
    [Bindable]
    public void OpenInventoryLoot()
    {
        if (!CanOpen(out var windows)) return;
        if (windows.LootInstance != null || windows.InventoryInstance != null)
        {
            GameWindows.Close(windows.LootInstance);
            GameWindows.Close(windows.InventoryInstance);
            return;
        }
        GameWindows.CloseAll(true);
        windows.ShowInventory();
        windows.ShowLoot();                        // it covers the inventory
        AudioManager.Play("SFX_Inventory_Open");
    }

    [Bindable]
    public void OpenYourHero() =>
        Toggle(static windows => windows.newCharacterScreenInstance, static windows => windows.ShowNewCharacterScreen());

    /// <summary>Shows the player's character, whatever is open.</summary>
    public static void OpenYourHeroStat()
    {
        if (!CanOpen(out var windows)) return;
        GameWindows.CloseAll(true);
        windows.ShowNewCharacterScreen();
    }

    [Bindable] public void OpenQuests() => Toggle(static windows => windows.QuestsInstance, static windows => windows.ShowQuest());
    [Bindable] public void OpenMap() => Toggle(static windows => windows.MapInstance, static windows => windows.ShowMap());
    [Bindable] public void OpenOptions() => Toggle(static windows => windows.OptionsInstance, static windows => windows.ShowOptions());

    /// <summary>Lets the player sit down and rest, which restores health.</summary>
    [Bindable]
    public void OpenRest()
    {
        if (Clock.Unscaled < nextRestTime || !CanOpen(out _)) return;
        nextRestTime = Clock.Unscaled + RestGap;
        Tellum.Instance?.sendRequest(new RequestEmote("Em_Rest"));
        Tellum.Instance?.sendRequest(new Request("rest"));
    }

    [Bindable]
    public void OpenHouseInventory() => Toggle(static windows => windows.HouseInventoryInstance, static _ => OpenHouseInventoryFlow());

    /// <summary>Shows the player's houses and furniture, or tells him where a house is sold.</summary>
    public static void OpenHouseInventoryFlow()
    {
        if (Entity.myPlayerData.houseItems.Exists(static item => item.ItemType == iType.House))
            UIWindowManager.instance?.ShowHouseInventory();
        else RedirectToBuyHouse(BuyHouseHint);
    }

    /// <summary>Takes the player to his house.</summary>
    [Bindable]
    public void OpenHouse()
    {
        int equipped = Entity.myPlayerData.Info?.EquippedHouseItemID ?? -1;
        if (equipped < 1) RedirectToBuyHouse(BuyHouseHint);
        else if (Entity.myPlayerData.houseItems.Find(item => item.ID == equipped) is { MobileCompatibility: 1 })
            Journey.Choose(new RequestHouse());
        else RedirectToBuyHouse(OldHouseHint);
    }

    /// <summary>Says what is missing, and leads to where it is sold.</summary>
    public static void RedirectToBuyHouse(string message) =>
        UIMessageBox.Show("No House", message, onOkay: static () => Area.moveToArea("buyhouse"));

    /// <summary>Asks the server to open a dialog, once its data has arrived.</summary>
    public void OpenApopViaServer(int apopID)
    {
        ApopData.OnApopDataUpdated.Remove(OpenWanted);
        wantedApop = apopID;
        if (ApopData.GetApopData(apopID) == null)
        {
            ApopData.OnApopDataUpdated.Add(OpenWanted);
            Tellum.Instance?.sendRequest(new RequestGetApop(apopID));
        }
        else OpenWanted();
    }

    void OpenWanted()
    {
        // The data of other dialogs may arrive first.
        if (ApopData.GetApopData(wantedApop) == null) return;
        ApopData.OnApopDataUpdated.Remove(OpenWanted);
        Tellum.Instance?.sendRequest(new RequestOpenApopQO(wantedApop, 0));
    }

    [Bindable]
    public void OpenDevApop()
    {
        if (!CanOpen(out _)) return;
        HUDCanvas.CloseAllWindows(false);
        OpenApopViaServer(DevApop);
        Log.Info("Spawning dev apop");
    }

    [Bindable]
    public void ToggleDevMode()
    {
        UIChat.CallMobileChat();
        UIChat.sendCommand("/devmode");
    }

    [Bindable] public void ToggleSkillForge() => Open("UI/SkillForge");
    [Bindable] public void ToggleDevClones() => Open("UI/DevClonePanel");

    [Bindable]
    public void ClearApops()
    {
        ApopData.Clear();
        Area.currentArea?.LoadAreaApops();
        Log.Info("Apops cleared");
    }
}
