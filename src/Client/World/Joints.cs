/*
 * Fills the static hooks and signals of the UI, input, entity and player code with handlers that
 * reach into the game and the world. That way those areas can ask about the current map or journey
 * without calling this namespace directly. Join does it all in one go, and the handlers do their
 * work later, when they are called.
 */
using System.Runtime.CompilerServices;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Input;
using Everglow.Items;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>Hears and answers lower areas, where no component of the scene could.</summary>
static class Joints
{
    /// <summary>
    /// Runs once, when the module is loaded, so handlers look up Game.Instance and Area.currentArea
    /// at each call and allow for null.
    /// </summary>
    [ModuleInitializer]
    internal static void Join()
    {
        UILoader.IsInGame = static () => Game.Instance != null;
        UILoader.LeavingGame.Add(Landing.GiveUp);
        UILoader.LeavingGame.Add(static () => Game.Instance?.Logout());
        UIManager.PlayerTravels = static () => Journey.IsUnderWay;
        InputManager.PointerOfGamepad = static () => GamepadVirtualMouse.Position;
        Entity.Nearby = static address => Area.currentArea?.GetEntityByTargetString(address);
        Entity.MapTakesInput = static () => Game.Instance is { canInteractWithMap: true };
        Entity.Placed.Add(static it => CameraFollow.Follow(it));
        Monster.Gone.Add(static monster => Area.currentArea?.removeEntity(monster));
        // Areas and cells are treated alike: particles are disabled at the start of either change
        // and enabled again at its end.
        foreach (var leaves in (Signal[])[Area.OnChangeAreaStart, MapCell.OnChangeCellStart])
        {
            leaves.Add(static () => ParticleDisablerOnMapSwitch.TellAll(true));
            leaves.Add(DevCloneLive.Clear);
        }
        foreach (var arrives in (Signal[])[Area.OnChangeAreaEnd, MapCell.OnChangeCellEnd])
            arrives.Add(static () => ParticleDisablerOnMapSwitch.TellAll(false));
        // A new map brings the player's access with it, which may be less by now.
        Player.AccessChanged.Add(static () =>
        {
            // A missing main player counts as having no access, because null is not true either.
            if (DevMode.IsOn && Entity.mainPlayer?.hasAccess(Access.Staff) != true) Game.ToggleDevMode(false);
        });
        SponsorsView.GoToSponsorHome = static name => Journey.Choose(new RequestHouse(name));
    }
}
