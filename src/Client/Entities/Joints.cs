/*
 * Gives input and window code small functions that look up Entity.mainPlayer at each call, so they
 * can be registered before a player exists.
 */
using System.Runtime.CompilerServices;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.Entities;

/// <summary>Hears and answers lower areas, where no component of the scene could.</summary>
static class Joints
{
    /// <summary>
    /// The runtime calls this before other code of the module runs; nobody has to call it.
    /// </summary>
    [ModuleInitializer]
    internal static void Join()
    {
        ActionState.MainPlayerName = static () => Entity.mainPlayer?.TargetString;
        KeyBindings.PlayerIsStaff = static () => Entity.mainPlayer?.isStaff() == true;
        GameWindows.PlayerHasAccess = static level => level <= Access.Everyone || Entity.mainPlayer?.hasAccess(level) == true;
        InputManager.PlayerMayAct = static () => Entity.mainPlayer is { currentState: not Entity.State.Dead } && !GameHold.Has(Held.Keys);
        UIManager.PlayerFights = static () => Entity.mainPlayer is { currentState: not Entity.State.Alive };
        GameHold.Changed.Add(static changed =>
        {
            // Recenters only when the hold on keys begins, not when it ends.
            if (changed.HasFlag(Held.Keys) && GameHold.Has(Held.Keys)) JoystickScript.Recenter();
        });
        GameInput.LeftToWindows.Add(static () => Entity.mainPlayer?.StopWalking());
    }
}
