/*
 * Fills the page of one quest and keeps it in step with the player's progress. Open shows the
 * window and hands the quest to ShowQuest, which resets what the previous quest left behind and
 * calls Fill. Fill settles status first, because texts, reward headings and layout depend on it,
 * and ends with ShapeNow, which fits the window to the new content. While enabled, the page
 * listens for quest news and fills itself again once the quest can be turned in.
 */
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Input;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Story;

/// <summary>The page of one quest: who gives it, its story, objectives and rewards, and what the player can do about it.</summary>
[Window("UI/QuestDetail")]
public sealed partial class UIQuestDetail : UIWindow
{
    /// <summary>What the player can do with the quest here: accept it, only read about it, or turn it in.</summary>
    enum QuestStatus { Accept, Ok, TurnIn }

    [Required] public TextLabel questName = null!, Description = null!, nameplateHeader = null!, nameplateSubtitle = null!,
        goldRewardText = null!, expRewardText = null!,
        TurnInAtLabel = null!, inventoryFullWarning = null!;
    [Required] public Transform NPCHolder = null!;
    [Required] public SceneObject questObjectivesParent = null!, rewards = null!;
    /// <summary>What darkens the world behind the page, unless a talk has done so.</summary>
    public SceneObject[] behind = [];
    [Required] public SceneObject flourish = null!, dialogueBubble = null!, TurnInAtNPCContainer = null!, TextBubbleLead = null!,
        newQuestLabel = null!, questObjectivesSection = null!, rewardsSection = null!;
    [Required] public Template objectiveRow = null!, itemRow = null!, numberRow = null!, chooseRow = null!;
    [Required] public WebEditButton _webEditButton = null!;

    readonly List<ItemRewardTMP> rewardRows = [];
    Quest? quest;
    QuestMode mode;
    Monster? npc;
    QuestStatus status;
    /// <summary>
    /// selectReward is the item ID of the chosen reward, or -1 for none. It outlives a refill but
    /// not a call of ShowQuest.
    /// </summary>
    int selectReward = -1, speakerID = -1;
    bool choosesReward;
    string inventoryFullText = "";
    NPCLoader? npcloader;

    /// <summary>The open page.</summary>
    public static UIQuestDetail? Instance => GameWindows.Find<UIQuestDetail>();

    /// <summary>Whether the talk with an NPC ends together with the page.</summary>
    [PerVisit] public static bool KillApopOnClose;

    public override bool CentreOnScreen => true;

    /// <summary>Shows a quest.</summary>
    /// <remarks>Its list stays hidden until the page is closed; all other windows close, except the talk that led here.</remarks>
    public static void Open(Quest quest, QuestMode mode, Monster? npc = null)
    {
        // Has to be asked before the page opens, because Instance is set from then on. An open
        // page, list or talk is a way to this page, so nothing is closed here then.
        if (Instance == null && UIQuests.Instance == null && !Apop.IsActive) GameWindows.CloseAll(true);
        GameWindows.Open<UIQuestDetail>()?.ShowQuest(quest, mode, npc);
        UIQuests.Instance?.Hide();
    }

    protected override void OnCreated()
    {
        Object.Name = "QuestDetail";
        inventoryFullText = inventoryFullWarning.Text;
        // Takes the present height as the upper limit, so it has to run before ApplyAutoHeight
        // changes that height. Measured later, an already shrunk page would become the limit.
        Measure();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        this.OnCancel(CloseInstant);
        Hear(Game.Instance!.RefreshQuests, FollowProgress);
        Hear(PlayerQuestData.OnRemovedQuest, CloseIfShowing);
        Hear(Area.OnChangeAreaStart, () => Object.Destroy());
        Hear(Entity.DeathStarted, it =>
        {
            if (it.isMainPlayer) Object.Destroy();
        });
        this.Hold(Held.Screen | Held.Things);
        foreach (var shade in behind) shade.IsActive = !Apop.IsActive;
        if (Apop.IsActive) HidePanels();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        npcloader?.Dispose();
        ShowPanels();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        CloseItemPage();
        // Counterpart of the Hide in Open; there is no list if the page was opened from the
        // tracker or a talk alone.
        UIQuests.Instance?.Show();
    }

    /// <summary>
    /// Drops the choice and the locked height of the previous quest before filling. An old item ID
    /// could be marked among the new rewards, and an old height would keep a short page tall.
    /// </summary>
    void ShowQuest(Quest q, QuestMode shown, Monster? giver)
    {
        (quest, mode, npc, selectReward, lockedHeight) = (q, shown, giver, -1, null);
        openedByChain = false;
        CloseItemPage();
        Fill();
    }

    /// <summary>Objectives count by themselves; the rest changes once the quest can be turned in.</summary>
    void FollowProgress()
    {
        if (!showingComplete && status == QuestStatus.Ok && quest != null && StatusOf(quest) == QuestStatus.TurnIn) Fill();
    }

    /// <summary>
    /// An unaccepted quest is Accept, an unfinished one Ok. A finished one is TurnIn if it needs no
    /// NPC, if the page was opened in Quest mode at the right NPC, or if the player is at the
    /// turn-in point. A finished quest for NPC 12, opened from the log in another map, therefore
    /// stays Ok.
    /// </summary>
    QuestStatus StatusOf(Quest q) =>
        !PlayerQuestData.Mine.isQuestAccepted(q.QuestID) ? QuestStatus.Accept
        : !q.IsReadyForTurnin() ? QuestStatus.Ok
        : q.TurnInType != Quest.TurnInTypes.NPC || mode == QuestMode.Quest && npc?.ID == q.TurnInNPCID || IsAtTurnInPoint(q)
        ? QuestStatus.TurnIn : QuestStatus.Ok;

    /// <summary>
    /// A map ID of 0 or less never matches, which leaves only the NPC itself. Without a
    /// TurnInFrame, any frame of the map will do.
    /// </summary>
    static bool IsAtTurnInPoint(Quest q) =>
        q.TurnInMapID > 0 && q.TurnInMapID == Area.currentArea?.ID
            && (string.IsNullOrEmpty(q.TurnInFrame) || q.TurnInFrame == Entity.mainPlayer?.Frame);

    void Fill()
    {
        if (quest is not { } q) return;
        // Comes before the rest, since ShowRewards and ShapeNow read the field instead of getting
        // a parameter.
        status = StatusOf(q);
        bool isEnd = status == QuestStatus.TurnIn;
        questName.Text = StringReplace.Replace(q.Name) + (DevMode.IsOn ? $" [ID:{q.QuestID}]" : "");
        Description.Text = StringReplace.Replace(isEnd ? q.EndText : q.Description);
        nameplateHeader.Text = StringReplace.Replace(isEnd ? q.TurnInNPCName : q.NPCName);
        nameplateSubtitle.Text = StringReplace.Replace(isEnd ? q.TurnInNPCSubtitle : q.NPCSubtitle);
        nameplateSubtitle.Object.IsActive = nameplateSubtitle.Text != "";
        nameplateHeader.Transform.Parent!.Object.IsActive = nameplateHeader.Text + nameplateSubtitle.Text != "";
        TextBubbleLead.IsActive = !q.HideSpeechArrow;
        SetupNPC(isEnd ? q.TurnInNPCID : q.NPCID);
        ShowSections(true);
        newQuestLabel.IsActive = openedByChain;
        // True for a finished quest in the log whose NPC is elsewhere: StatusOf gives Ok there
        // although the quest is ready.
        TurnInAtNPCContainer.IsActive = mode == QuestMode.Log && status == QuestStatus.Ok && q.IsReadyForTurnin();
        if (TurnInAtNPCContainer.IsActive) TurnInAtLabel.Text = StringReplace.Replace(WayToTurnIn(q));
        ShowObjectives(q);
        ShowRewards(q);
        ShowButtons(q);
        _webEditButton.AddParam = $"?ID={q.QuestID}";
        ShapeNow();
    }

    static string WayToTurnIn(Quest q)
    {
        string who = Util.ToTitleCase(q.TurnInNPCName);
        if (q.TurnInMapID != Area.currentArea?.ID) return $"Talk to {who} at {Util.ToTitleCase(q.TurnInMapName)} to turn in this quest.";
        return q.TurnInFrame != Entity.mainPlayer?.Frame ? $"{who} will be waiting for you at a different location in this area."
            : $"Talk to {who} to turn in this quest.";
    }

    void ShowObjectives(Quest q)
    {
        questObjectivesParent.Transform.ClearChildren();
        questObjectivesSection.IsActive = q.HasTurnins();
        foreach (var objective in q.Turnins)
        {
            // Items to hand over use the same row as rewards. Other objectives get a
            // UIRequiredItemTMP, which renews its own text on RefreshQuests.
            bool isItem = objective.QOType == QuestObjectiveType.Turnin;
            var row = (isItem ? itemRow : objectiveRow).Instantiate(questObjectivesParent.Transform);
            row.Name = isItem ? "QuestObjectiveDetail_Item" : "QuestObjectiveDetail";
            if (isItem) row.Get<ItemRewardTMP>()?.setRequirement(objective, this);
            else row.Get<UIRequiredItemTMP>()?.setItemData(objective);
        }
    }

    void ShowRewards(Quest q)
    {
        rewards.Transform.ClearChildren();
        rewardRows.Clear();
        ShowAmount(goldRewardText, q.Gold);
        ShowAmount(expRewardText, q.Exp);
        RowOf(goldRewardText).Transform.Parent!.Object.IsActive = q.Gold > 0 || q.Exp > 0;
        if (q.Rep > 0) AddReputation(q, rewards.Transform);
        // createItemRewardList only turns this on, so it has to be cleared before the loop.
        choosesReward = false;
        foreach (var (kind, items) in q.Rewards ?? []) createItemRewardList(kind, items);
        // After a refill the rows are new, so the earlier choice has to be marked again. After
        // ShowQuest the ID is -1 and nothing is marked.
        if (selectReward > 0) selectCallback(selectReward);
        rewardsSection.IsActive = q.Gold > 0 || q.Exp > 0 || rewards.Transform.Children.Count > 0;
    }

    void createItemRewardList(QuestRewardType kind, List<QuestRewardItem> items)
    {
        // A single item under Choose gets no heading, yet its row is selectable and sets
        // choosesReward. With 3 items the heading comes first, then 3 rows.
        if (kind == QuestRewardType.Choose && items.Count > 1)
        {
            var title = chooseRow.Instantiate(rewards.Transform).Get<TextLabel>()!;
            title.Text = status == QuestStatus.TurnIn ? "Choose one" : "You will choose one";
        }
        foreach (var item in items)
        {
            if (AddItem(item, kind, rewards.Transform) is not { } row) continue;
            row.selectable = kind == QuestRewardType.Choose;
            choosesReward |= row.selectable;
            rewardRows.Add(row);
        }
    }

    static SceneObject RowOf(TextLabel amount) => amount.Transform.Parent!.Object;

    static void ShowAmount(TextLabel label, int amount)
    {
        label.Text = InWords(amount);
        RowOf(label).IsActive = amount > 0;
    }

    internal static string InWords(int amount) => amount.ToString("N0");

    /// <summary>Adds a row for the quest's reputation.</summary>
    internal SceneObject AddReputation(Quest q, Transform place)
    {
        var row = numberRow.Instantiate(place);
        row.Get<RewardTextTMP>()?.setData(q.Rep, RewardTextTMP.textRewardType.rep, q.FactionName);
        return row;
    }

    /// <summary>Adds a row for an item that the quest may give.</summary>
    internal ItemRewardTMP? AddItem(QuestRewardItem item, QuestRewardType kind, Transform place)
    {
        var row = itemRow.Instantiate(place).Get<ItemRewardTMP>();
        row?.setData(item, kind, this);
        return row;
    }

    internal void selectCallback(int itemID)
    {
        selectReward = itemID;
        // Tests both, because a fixed reward may have the same ID as the chosen item and must not
        // look chosen. An ID that no row has clears all marks.
        foreach (var row in rewardRows) row.ShowChosen(row.selectable && row.selectID == itemID);
    }
}
