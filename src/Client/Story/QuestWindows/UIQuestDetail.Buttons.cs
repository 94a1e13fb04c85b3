using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Story;

// What the player can do on the page.
public sealed partial class UIQuestDetail
{
    [Required] public Button button_turnIn = null!, button_accept = null!, button_ok = null!, button_goTo = null!;
    /// <summary>The same way to the quest, beside a button that matters more.</summary>
    [Required] public Button button_goToSub = null!;
    [Required] public Button button_track = null!, button_untrack = null!, button_abandon = null!, button_close = null!,
        button_back = null!;
    [Required] public SceneObject warning = null!;

    static void Show(Button button, bool on) => button.Object.IsActive = on;

    void ShowButtons(Quest q)
    {
        string? lockReason = status == QuestStatus.Accept ? q.LockReason() : null;
        bool isFull = status == QuestStatus.TurnIn && !CheckInventorySpace(q), turnsIn = status == QuestStatus.TurnIn && !isFull;
        bool isAway = mode == QuestMode.Log && status != QuestStatus.Accept
            && !(q.IsReadyForTurnin() ? IsOnMap(q.TurnInMapID, q.TurnInMapName) : IsOnMap(q.MapID, q.MapName));
        Show(button_turnIn, turnsIn);
        Show(button_accept, status == QuestStatus.Accept && lockReason == null);
        Show(button_ok, status == QuestStatus.Ok && !isAway);
        Show(button_goTo, isAway && !turnsIn);
        Show(button_goToSub, isAway && turnsIn);
        Show(button_close, true);
        Show(button_back, UIQuests.Instance != null);
        button_turnIn.Text = "Turn in";
        button_accept.Text = q.prevQuest > 0 ? "Continue" : "Accept";
        warning.IsActive = lockReason != null || isFull;
        inventoryFullWarning.Text = lockReason ?? inventoryFullText;
        RefreshTrackOptions();
    }

    void RefreshTrackOptions()
    {
        bool isOpen = quest != null && PlayerQuestData.Mine.isQuestAccepted(quest.QuestID), isSaga = quest?.StorylineID > 0;
        bool isTracked = quest?.QuestID == UIQuestTracker.CurrentQuest?.QuestID;
        Show(button_track, isOpen && status != QuestStatus.TurnIn && !isTracked);
        Show(button_untrack, isOpen && status != QuestStatus.TurnIn && isTracked && !isSaga);
        Show(button_abandon, isOpen && !isSaga && !quest!.IsReadyForTurnin());
        RefreshFooterRows();
    }

    static bool IsOnMap(int mapID, string? mapName)
    {
        if (mapID < 1 && string.IsNullOrEmpty(mapName)) return true;
        return Area.currentArea is { } area
            && (mapID > 0 && mapID == area.ID || string.Equals(area.mapName, mapName, StringComparison.OrdinalIgnoreCase));
    }

    /// <summary>Whether the bag has room for all that the quest may give.</summary>
    static bool CheckInventorySpace(Quest q)
    {
        if (q.RewardCount < 1) return true;
        int slots = q.Rewards == null ? q.RewardCount
            : q.Rewards.Values.SelectMany(static items => items)
                .Count(static item => !item.isMiscPool && !item.isClass && item.ItemType != iType.Pattern);
        return slots == 0 || Entity.myPlayerData.hasInventorySpace(slots);
    }

    [Bindable]
    public void AcceptQuest()
    {
        if (ContinueAfterComplete()) return;
        PlayerQuestData.Mine.acceptQuest(quest);
        if (Apop.IsActive) KillApopOnClose = true;
        CloseInstant();
    }

    [Bindable]
    public void TurnInQuest()
    {
        if (ContinueAfterComplete() || quest is not { } q) return;
        if (!CheckInventorySpace(q)) UIMessageBox.Show("Whoops!", "Failed: You are out of Inventory Space!", "SFX_Error");
        else if (q.IsReadyForTurnin()) SendTurnInRequest(q);
    }

    void SendTurnInRequest(Quest q)
    {
        if (choosesReward && selectReward < 0)
        {
            UIMessageBox.Show("Reward", "Please choose an Item Reward from the list.");
            scrollRect.Position = new(0, 0);               // the rewards are the last on the page
        }
        else PendingRequests.Send(new RequestTryQuestComplete(q.QuestID, selectReward > 0 ? selectReward : -1));
    }

    [Bindable]
    public void TrackQuest()
    {
        UIQuestTracker.CurrentQuest = quest;
        RefreshTrackOptions();
    }

    [Bindable]
    public void UntrackQuest()
    {
        UIQuestTracker.CurrentQuest = null;
        RefreshTrackOptions();
    }

    [Bindable]
    public void AbandonQuest()
    {
        if (quest is not { } q) return;
        UIConfirmation.Ask("Abandon Quest", "Are you sure you wish to abandon this quest?", "Yes",
            () => Tellum.Instance?.sendRequest(new RequestAbandonQuest(q.QuestID.ToString())), "No");
    }

    [Bindable]
    public void GotoMap()
    {
        if (quest is not { } q) return;
        var (who, map, cell, pad) = q.IsReadyForTurnin() ? (q.TurnInNPCName, q.TurnInMapName, q.TurnInFrame, q.TurnInPad)
            : (q.NPCName, q.MapName, q.Frame, q.Pad);
        bool isHere = map != null && map.Equals(Area.currentArea?.mapName, StringComparison.OrdinalIgnoreCase);
        string question = isHere ? $"Go to {Util.ToTitleCase(who)}?"
            : $"Goto map <b>{Util.ToTitleCase(map)}</b> to continue the quest \"<b>{StringReplace.Replace(q.Name)}</b>\"";
        UIConfirmation.Ask("Go to Quest", question, "Go", () =>
        {
            Area.TravelTo(map ?? "", cell, pad);
            closeClick();
        }, "Stay");
    }

    /// <summary>Closes the page and the list behind it.</summary>
    [Bindable]
    public override void closeClick()
    {
        if (ContinueAfterComplete()) return;
        if (!Apop.IsActive) GameWindows.Close(UIQuests.Instance?.Object);
        Leave();
    }

    /// <summary>Closes the page, and shows again what was open before it.</summary>
    [Bindable]
    public void CloseInstant()
    {
        if (ContinueAfterComplete()) return;
        if (KillApopOnClose) GameWindows.Close(UIQuests.Instance?.Object);
        Leave();
    }

    void CloseIfShowing(int questID)
    {
        if (quest?.QuestID == questID && !showingComplete) CloseInstant();
    }

    void Leave()
    {
        if (KillApopOnClose) CloseApopWindows();
        quest = null;                      // news that come until the end of the frame are not for this page any more
        Object.Destroy();
    }

    static void CloseApopWindows()
    {
        KillApopOnClose = false;
        if (!Apop.IsActive) return;
        UIFader.DialogGone.Raise();
        GameWindows.CloseAll();
    }
}
