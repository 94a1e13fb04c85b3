using System.Runtime.CompilerServices;
using Everglow.Input;

namespace Everglow.Entities;

/// <summary>Hears and answers lower areas, where no component of the scene could.</summary>
static class Joints
{
    [ModuleInitializer]
    internal static void Join()
    {
        ActionState.MainPlayerName = static () => Entity.mainPlayer?.TargetString;
        KeyBindings.PlayerIsStaff = static () => Entity.mainPlayer?.isStaff() == true;
        InputManager.SwitchedOff.Add(static () => JoystickScript.Recenter());
        GameInput.LeftToWindows.Add(static () => Entity.mainPlayer?.StopWalking());
    }
}
