using System.Runtime.CompilerServices;
using Everglow.Hud;
using Everglow.Input;

namespace Everglow.Photos;

/// <summary>Hears and answers lower areas, where no component of the scene could.</summary>
static class Joints
{
    [ModuleInitializer]
    internal static void Join()
    {
        GameInput.Steering.Add(static _ => ScreenshotModeManager.Steer());
        UICharacterCanvas.PhotoWanted.Add(static () => ScreenshotModeManager.EnterScreenshotMode());
    }
}
