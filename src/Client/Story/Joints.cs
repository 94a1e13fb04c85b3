using System.Runtime.CompilerServices;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Items;
using Everglow.Social;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Story;

/// <summary>Hears and answers lower areas, where no component of the scene could.</summary>
static class Joints
{
    [ModuleInitializer]
    internal static void Join()
    {
        UIManager.PlayerWatches = static () => Cutscenes.IsPlaying || Cutscenes.IsComing;
        UIGamepadNav.OpenBelow = static () => UIQuestTracker.OpenTrackedQuest();

        Monster.IsForPlayer = static npc => (!npc.StaffOnly || Game.IsStaffServer) && npc.HasRequirements();
        Avatar.OffersButtons.Add(static offered => NPCButton.AddTo(offered.It, offered.Place));
        BorrowedShape.Shown.Add(static shown => NPCButton.AddTo(shown.It, shown.Shape, shown.Body));
        Area.Opening.Add(static area => area.WaitFor(area.LoadStory()));
        Area.Opening.Add(static area => area.Run(area.WatchPeople()));

        Area.PlayCutscene = static id => Cutscenes.Play(id);
        MapCell.CutsceneIsComing = static () => Cutscenes.IsComing;
        MapCell.CutsceneLoads = static () => CutscenePlayer.Instance is { Page: 0 };
        Area.Closing.Add(static () => Cutscenes.End());
        // The countdown to the respawn needs the screen.
        Entity.DeathStarted.Add(static it =>
        {
            if (!it.isMainPlayer) return;
            Cutscenes.End();
            GameWindows.LeavePlace(true);          // a dialog ends by itself
        });

        Area.AboutQuest = static id => (PlayerQuestData.Mine.isQuestComplete(id), Quests.Get(id)?.Name);
        RequestClear.QuestCleared.Add(static id => PlayerQuestData.setClearedChain(id));
        ResponseAddOrUpdateItems.Adding.Add(static () => QuestItems.BeforeItems());
        ResponseAddOrUpdateItems.Added.Add(static items => QuestItems.AfterItems(items));
        ResponseBuyItem.Added.Add(static () => PlayerQuestData.Refresh());
        ResponseTurnIn.Done.Add(static told => QuestItems.AfterTurnIn(told));
        Visit.Began.Add(static () => Entity.myPlayerData.playerInventory.BankChanged.Add(static () => PlayerQuestData.Refresh()));
        // A new level opens quests and answers.
        Visit.Began.Add(static () => Entity.mainPlayer?.OnLevelUpdated.Add(static _ => PlayerQuestData.Refresh()));
    }
}
