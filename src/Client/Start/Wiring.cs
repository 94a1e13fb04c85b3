using System.Runtime.CompilerServices;
using Everglow.Engine.Platform;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Figures;
using Everglow.Hud;
using Everglow.Input;
using Everglow.Items;
using Everglow.Scripts;
using Everglow.Settings;
using Everglow.SignIn;
using Everglow.Skills;
using Everglow.Social;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Start;

/// <summary>Answers questions of lower areas, and handles their signals, where no component of the scene could.</summary>
static class Wiring
{
    [ModuleInitializer]
    internal static void Join()
    {
        OwnNetwork.IsChosen = Main.IsServer;
        KeyBindings.Init();
        Main.Opened.Add(static _ => SettingsManager.Init());
        Main.Opened.Add(static main => TextureCompositor.Init(main.Transform));

        InputManager.PlayerMayAct = static () => Entity.mainPlayer is { currentState: not Entity.State.Dead } && !GameHold.Has(Held.Keys);
        InputManager.QuestionIsOpen = static () => UIConfirmation.instance != null;
        GameHold.Changed.Add(static changed =>
        {
            if (changed.HasFlag(Held.Keys) && GameHold.Has(Held.Keys)) JoystickScript.Recenter();
        });
        InputManager.Updating.Add(static () => SkillKeys.Update());
        InputManager.Updated.Add(static () => WindowKeys.OpenWindows());
        KeyBindings.PlayerIsStaff = static () => Entity.mainPlayer?.isStaff() == true;
        GameInput.LeftToWindows.Add(static () => Entity.mainPlayer?.StopWalking());
        GameInput.Steering.Add(static input => WindowKeys.Steer(input));
        GameInput.GameIsCovered = static () => HUDCanvas.instance is { windowIsOpen: true };
        GameInput.DialogIsOpen = static () => UIManager.IsDialogOpen;
        UIGamepadNav.OpenBelow = static () => UIQuestTracker.OpenTrackedQuest();
        GameInput.PanelIsOpen = static () => WindowKeys.CharacterPanel != null;

        DeviceThermalWatch.Overheated.Add(static () => UINotify.Show("<color=red>Lowering performance to prevent device from overheating.</color>"));
        UILoader.IsInGame = static () => Game.Instance != null;
        UILoader.LeavingGame.Add(static () => Game.Instance?.Logout());
        UILoader.GivenUp.Add(static () => CharacterSelect.instance.OrNull()?.GoBack());
        UILoader.GivenUp.Add(static () => Scenes.First<CharCreateState>()?.Leave());
        GameWindows.Cleared.Add(static () => UIChat.Fold());
        UIFader.DialogGone.Add(static () => HUDCanvas.CloseAllApopWindows());

        FriendListUI.Pressed.Add(static row => HUDCanvas.SpawnContextMenu(row.Mode == FriendListUI.Mode.Area ? HUDCanvas.ContextMenuTypes.AreaList : HUDCanvas.ContextMenuTypes.FriendList, row.Name));
        UIPartyMemberSlot.Pressed.Add(static name => HUDCanvas.SpawnContextMenu(HUDCanvas.ContextMenuTypes.PartyMemberHead, name));
        ChatNameLinks.Pressed.Add(static name => HUDCanvas.SpawnContextMenu(HUDCanvas.ContextMenuTypes.ChatName, name));
        SponsorsView.HouseWanted.Add(static name => Tellum.Instance?.sendRequest(new RequestHouse(name)));
        ChatLines.Told.Add(static line => UIChat.sendMessage(line.Text, line.Channel));

        AnimationEvents.MakeListener = static relay => new OnAnimationExit(relay);
        EntityAnimationControl.Flushed.Add(static control => CueSheet.Flush(control));
        Entity.StateSet.Add(static set =>
        {
            if (set.It.currentState == Entity.State.Combat) set.It.Figure.Shape.RemoveMonTransform(true);
            if (set.It.isMainPlayer) Fighter.SwitchFight(set.Before);
        });
        Entity.PlayerTargetSet.Add(static target => Fighter.ChooseTarget(target));
        Entity.PlayerLosesTarget.Add(static dead => Fighter.LoseTarget(dead));
        Entity.Released.Add(static freed => Fighter.Release(freed.It, freed.Wholly));
        Entity.ShapeTold.Add(static told => told.It.Figure.Shape.ApplyReplicatedMonTransform(told.Shape, told.Size));
        BorrowedShape.EffectWanted.Add(static wanted => NodeParticle.SpawnParticle(wanted.It, new("", 0) { particleFX = wanted.Effect },
            false, wanted.It));
        Entity.MapTakesInput = static () => Game.Instance is { canInteractWithMap: true };
        // At the same height the player's own hero is drawn in front of others.
        Entity.Placed.Add(static it => it.eGO!.Add<ZOffset>().yOffset = it.isMainPlayer ? 0.02f : 0);
        Entity.Placed.Add(static it => CameraFollow.Follow(it));
        Monster.Gone.Add(static monster => Area.currentArea?.removeEntity(monster));
        Entity.Moved.Add(static it => it.animation.OrNull()?.CancelEmote());
        MyPlayerData.CapeHidden.Add(static player => (player.avt as HumanoidAvatar)?.ShowCape());
        Player.ClassBundleLoaded.Add(static archive => ParticlesManager.Instance?.PreloadAllFromBundle(archive));
        Player.ClassBundleReleased.Add(static archive => ParticlesManager.Instance?.EvictBundleParticles(archive.BundleData?.Filename));
        Entity.Dressing.Add(static it => it.Figure.createAvatar());
        AuraLooks.Faded.Add(static it => AuraOpacityFader.Ensure(it));
        Monster.Appearing.Add(static it =>
        {
            if ((!it.StaffOnly || Game.IsStaffServer) && it.HasRequirements()) it.Figure.Appear(it);
        });
        Monster.Appeared.Add(static it => it.Figure.Animate());
        Entity.DeathStarted.Add(static it => it.Figure.Shape.RemoveMonTransform(true));
        Entity.DeathStarted.Add(static it => CombatMovement.Forget(it));
        Entity.Fell.Add(static it => Fighter.Fall(it));
        Entity.AurasCleared.Add(static it => NodeAuraVFX.ClearForEntity(it));
        Entity.LeftFrame.Add(static it => Fighter.LeaveFrame(it));
        Entity.Vanishing.Add(static it => Fighter.Vanish(it));
        Entity.Vanishing.Add(static it => it.Figure.Vanish());
        Monster.Leashed.Add(static monster => Fighter.ShowHits(monster));
        Entity.Revived.Add(static it => Fighter.Revive(it));
        Entity.Revived.Add(static it => it.animation.OrNull()?.Respawn());
        EntityMovementUpdater.Jumped.Add(static () => UIChat.sendCommand("/jump"));
        EntityMovementUpdater.ChargeDone.Add(static mover => mover.player?.ChargeRun.Complete());
        EntityMovementUpdater.ChargeBroken.Add(static _ => Combat.Instance?.CancelPendingCharge());
        EntityMovementUpdater.ChargeGivenUp.Add(static run => run.Mover.player?.ChargeRun.Cancel(run.ClearQueue));
        ClientMovementController.SkillMoves = static () => Combat.Instance is { } driver
            && (driver.ExecutionState.ChargingSlot != null || driver.HasMoveBreakCast);
        TouchWalkController.IsCharging = static () => Combat.Instance is { ExecutionState.ChargingSlot: not null };
        Player.Restored.Add(static () => UISkillSlots.Instance?.CheckMana());
        Targetable.Attacked.Add(static holds => Fighter.Attack(holds));
        Entity.Nearby = static address => Area.currentArea?.GetEntityByTargetString(address);
        Avatar.OfferButtons.Add(static offer => NPCButton.AddTo(offer.It, offer.Place));
        BorrowedShape.Shown.Add(static shown => NPCButton.AddTo(shown.It, shown.Shape, shown.Body));
        Area.OnChangeAreaStart.Add(static () => ParticleDisablerOnMapSwitch.TellAll(true));
        Area.OnChangeAreaEnd.Add(static () => ParticleDisablerOnMapSwitch.TellAll(false));
        Area.OnChangeAreaStart.Add(static () => Cutscenes.End());
        // The countdown to the respawn needs the screen.
        Entity.DeathStarted.Add(static it =>
        {
            if (!it.isMainPlayer) return;
            Cutscenes.End();
            GameWindows.CloseAll(true);            // a dialog ends by itself
        });
        PendingRequests.Unanswered.Add(static why => UINotify.ShowError(why, 6));
        Area.CutsceneWanted.Add(static id => Cutscenes.Play(id));
        MapCell.CutsceneIsComing = static () => Cutscenes.IsComing;
        Area.Opening.Add(static area => area.WaitFor(area.LoadStory()));
        Area.Opening.Add(static area => area.Run(area.WatchPeople()));
        Area.PlayerMayLeave = static () => Combat.CanChangeCells;
        ResponseAddOrUpdateItems.Adding.Add(static () => QuestItems.BeforeItems());
        ResponseAddOrUpdateItems.Added.Add(static items => QuestItems.AfterItems(items));
        ResponseBuyItem.Added.Add(static () => PlayerQuestData.Refresh());
        ResponseTurnIn.Done.Add(static told => QuestItems.AfterTurnIn(told));
        // A new level opens quests and answers.
        Visit.Began.Add(static () => Entity.mainPlayer?.OnLevelUpdated.Add(static _ => PlayerQuestData.Refresh()));
        ActionState.MainPlayerName = static () => Entity.mainPlayer?.TargetString;
        StringReplace.Variable = static (kind, name) => ActionVariables.Has(name) ? ActionVariables.Text(kind, name) : null;
        Area.AboutQuest = static id => (PlayerQuestData.Mine.isQuestComplete(id), Quests.Get(id)?.Name);
        MapChangeArea.Refused.Add(static why => Combat.Instance?.DisplayCombatMessage(why, true));
        ResponseActions.Received.Add(static skills => UISkillSlots.Take(skills));
    }
}
