using System.Runtime.CompilerServices;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Figures;
using Everglow.Hud;
using Everglow.Input;
using Everglow.Settings;
using Everglow.SignIn;
using Everglow.Skills;
using Everglow.Social;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Start;

/// <summary>Answers what lower areas ask, and hears what they tell, where no component of the scene could.</summary>
static class Wiring
{
    [ModuleInitializer]
    internal static void Join()
    {
        Main.Opened.Add(static _ => SettingsManager.Init());
        Main.Opened.Add(static main => TextureCompositor.Init(main.Transform));

        InputManager.PlayerMayAct = static () => Entity.mainPlayer is { currentState: not Entity.State.Dead };
        InputManager.SwitchedOff.Add(static () => JoystickScript.Recenter());
        InputManager.Updating.Add(static () => SkillKeys.Update());
        InputManager.Updated.Add(static () => WindowKeys.OpenWindows());
        KeyBindings.PlayerIsStaff = static () => Entity.mainPlayer?.isStaff() == true;
        GameInput.LeftToWindows.Add(static () => Entity.mainPlayer?.StopWalking());
        GameInput.Steering.Add(static input => WindowKeys.Steer(input));
        GameInput.GameIsCovered = static () => Game.Instance is { windowIsOpen: true };
        GameInput.PanelIsOpen = static () => UIWindowManager.instance?.newCharacterScreenInstance != null;

        UILoader.IsInGame = static () => Game.Instance != null;
        UILoader.LeavingGame.Add(static () => Game.Instance?.Logout());
        UILoader.GivenUp.Add(static () => CharacterSelect.instance.OrNull()?.GoBack());
        UILoader.GivenUp.Add(static () => Scenes.First<CharCreateState>()?.Leave());
        GameWindows.Cleared.Add(static () => HUDCanvas.ShowGameAgain());
        UIFader.DialogGone.Add(static () => HUDCanvas.CloseAllApopWindows());

        ChatLines.Told.Add(static line => UIChat.sendMessage(line.Text, line.Channel));

        AnimationEvents.MakeListener = static relay => new OnAnimationExit(relay);
        EntityAnimationControl.Flushed.Add(static control => CueSheet.Flush(control));
        Entity.PlayerStateSet.Add(static before => Fighter.SwitchFight(before));
        Entity.PlayerTargetSet.Add(static target => Fighter.ChooseTarget(target));
        Entity.PlayerLosesTarget.Add(static dead => Fighter.LoseTarget(dead));
        Entity.Released.Add(static freed => Fighter.Release(freed.It, freed.Wholly));
        Entity.DeathStarted.Add(static it => CombatMovement.Forget(it));
        Entity.Fell.Add(static it => Fighter.Fall(it));
        Entity.LeftFrame.Add(static it => Fighter.LeaveFrame(it));
        Entity.Vanishing.Add(static it => Fighter.Vanish(it));
        Monster.Leashed.Add(static monster => Fighter.ShowHits(monster));
        Monster.Revived.Add(static monster => Fighter.Revive(monster));
        Targetable.Attacked.Add(static holds => Fighter.Attack(holds));
        Entity.Nearby = static address => Area.currentArea?.GetEntityByTargetString(address);
        ResponseActions.Received.Add(static skills => UISkillSlots.Take(skills));
    }
}
