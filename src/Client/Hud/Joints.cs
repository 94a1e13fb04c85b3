using System.Runtime.CompilerServices;
using Everglow.Input;
using Everglow.Settings;
using Everglow.Social;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Hud;

/// <summary>Hears and answers lower areas, where no component of the scene could.</summary>
static class Joints
{
    [ModuleInitializer]
    internal static void Join()
    {
        InputManager.Updated.Add(static () => WindowKeys.OpenWindows());
        GameInput.Steering.Add(static input => WindowKeys.Steer(input));
        GameInput.PanelIsOpen = static () => WindowKeys.CharacterPanel != null;
        GameInput.GameIsCovered = static () => HUDCanvas.instance is { windowIsOpen: true };
        ApopButton.OpenHouseInventory = static () => UIMiniMenu.OpenHouseInventoryFlow();
        UIFader.DialogGone.Add(static () => HUDCanvas.CloseAllApopWindows());
        PostProcessingEffectsManager.PlayerBloomIntensity = static () => HUDCanvas.instance?.BloomIntensityFor(SettingsManager.Bloom) ?? -1;

        FriendListUI.Pressed.Add(static row => HUDCanvas.SpawnContextMenu(
            row.Mode == FriendListUI.Mode.Area ? HUDCanvas.ContextMenuTypes.AreaList : HUDCanvas.ContextMenuTypes.FriendList, row.Name));
        UIPartyMemberSlot.Pressed.Add(static name => HUDCanvas.SpawnContextMenu(HUDCanvas.ContextMenuTypes.PartyMemberHead, name));
        ChatNameLinks.Pressed.Add(static name => HUDCanvas.SpawnContextMenu(HUDCanvas.ContextMenuTypes.ChatName, name));
    }
}
