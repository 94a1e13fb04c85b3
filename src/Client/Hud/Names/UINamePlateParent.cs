using Everglow.Core.Util;

namespace Everglow.Hud;

/// <summary>Shows and hides all names at once.</summary>
public sealed class UINamePlateParent : Singleton<UINamePlateParent>
{
    [Required] public SceneObject nmp = null!;

    public static void ShowNamePlate(bool show)
    {
        if (Instance is { } parent) parent.nmp.IsActive = show;
    }
}
