using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.Story;

/// <summary>Shows what an answer in a dialog does.</summary>
public sealed class ApopButtonIcon : Component
{
    [Required] public Image iconObject = null!;
    public Sprite? closeIcon, chestIcon, cutsceneIcon, cinematicIcon, enhancementIcon, mapIcon, moveCellIcon, chatIcon,
        panelIcon, questIcon,
        hairShopIcon, externalLinkIcon, lockedIcon, statueIcon;

    internal void Show(ApopButtonData data, bool isLocked) => iconObject.Sprite = isLocked
        ? lockedIcon : (data.iconOverride == "none" ? data.action.ToString() : data.iconOverride) switch
    {
        "ItemShop" => chestIcon,
        "Join" or "MapScreen" => mapIcon,
        "OpenCutscene" => cutsceneIcon,
        "OpenCinematic" => cinematicIcon,
        "ShowQuests" => questIcon,
        "StatueGenerate" => statueIcon,
        "HairShop" => hairShopIcon,
        "OpenApop" => panelIcon,
        "Link" => externalLinkIcon,
        "chat" => chatIcon,
        "CloseApop" => closeIcon,
        "MoveCell" => moveCellIcon,
        _ => enhancementIcon,
    };
}
