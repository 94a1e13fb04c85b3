using Everglow.AudioFx;
using Everglow.Core.Util;
using Everglow.Ui.Windows;

namespace Everglow.Hud;

/// <summary>The row of buttons that open the player's windows.</summary>
public sealed class UIMiniMenu : Singleton<UIMiniMenu>
{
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

    [Bindable]
    public void OpenYourHero()
    {
        if (!CanOpen(out var windows)) return;
        HUDCanvas.CloseAllWindows(true);
        windows.ShowNewCharacterScreen();
    }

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
