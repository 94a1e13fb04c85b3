using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Input;
using Everglow.Items;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Story;

/// <summary>Keeps the quest that the player follows on the screen, folds down to the others, and lets short notices rise.</summary>
public sealed class UIQuestTracker : Singleton<UIQuestTracker>
{
    /// <summary>How long short news stay, and how long when others wait.</summary>
    const float NoticeTime = 2.4f, NoticeGap = 1.3f;
    /// <summary>How far quest news move down, and how fast, while a notice of the game has their place.</summary>
    const float BelowNotices = 130, BelowNoticesOnPhone = 136, MoveSpeed = 600;
    const int Shown = 0, Hidden = 1;

    [PerVisit] static int lastObjectiveID = -1;

    [Required] public UIQuestTrackerListItem item = null!;
    [Required] public UIMovementTransform listMover = null!;
    /// <summary>Where notices rise.</summary>
    public SceneObject? RewardTextPanel;
    [Required] public SceneObject buttonShowMulti = null!, buttonHideMulti = null!, multiGroup = null!;
    [Required] public TextLabel multiQuestString = null!;
    /// <summary>What the progress of a quest is written on.</summary>
    public Sprite? progressRibbon;

    /// <summary>News without an objective are not about quests.</summary>
    readonly record struct News(string Text, QuestTurninItem? Objective);

    readonly List<News> news = [];
    News told;
    SceneObject? notice;
    float nextNotice;
    bool multiQuestsShown;

    /// <summary>The followed quest as last told to the server; -1 is none.</summary>
    [field: PerVisit] public static int TrackedID { get; private set; } = -1;

    /// <summary>Raised when another quest is followed, or none.</summary>
    public static Signal TrackedQuestChanged { get; } = new();

    /// <summary>The quest that the player follows. The server remembers it for the next visit.</summary>
    public static Quest? CurrentQuest
    {
        get => PlayerQuestData.Mine.GetQuest(TrackedID);
        set
        {
            int id = value?.QuestID ?? -1;
            if (id == TrackedID) return;
            Follow(id);
            Tellum.Instance?.sendRequest(new RequestTrackQuest(Math.Max(id, 0)));
        }
    }

    static void Follow(int id)
    {
        (TrackedID, lastObjectiveID) = (id, -1);
        Instance?.PopUpQuestTracker();
        TrackedQuestChanged.Raise();
    }

    protected override void OnEnabled()
    {
        Hear(GameHold.Changed, _ => ToggleVisibility());
        Hear(Game.Instance!.questObjectiveDropped, questObjectiveUpdate);
        Hear(Game.Instance!.RefreshQuests, PopUpQuestTracker);
        Hear(Loot.Bag.LootUpdated, PopUpQuestTracker);
        Hear(PlayerQuestData.OnRemovedQuest, static id =>
        {
            // The server forgets it too.
            if (id == TrackedID) Follow(-1);
        });
        Hear(ResponseQuestData.Tracked, static quest => CurrentQuest = quest);
        MapMinimap.Neighbour = multiGroup.Transform as UiRect;
        PopUpQuestTracker();
    }

    void ToggleVisibility() => listMover.MakeMoveIndex(GameHold.Has(Held.Hud) ? Hidden : Shown);

    void questObjectiveUpdate((int Quest, int Objective) news)
    {
        if (news.Quest != TrackedID) return;
        lastObjectiveID = news.Objective;
        PopUpQuestTracker();
    }

    void PopUpQuestTracker()
    {
        var quest = CurrentQuest;
        item.Object.IsActive = quest != null;
        if (quest != null) item.Show(quest, GetReadyToTurnInText(quest) ?? GetObjectiveText(quest));
        CheckMultiQuests();
    }

    /// <summary>The objective that came further last, or the first open one.</summary>
    static QuestTurninItem? OpenObjective(Quest quest)
    {
        QuestTurninItem? first = null;
        foreach (var objective in quest.Turnins)
        {
            if (objective.IsDone) continue;
            if (objective.QOID == lastObjectiveID) return objective;
            first ??= objective;
        }
        return first;
    }

    static string GetObjectiveText(Quest quest)
    {
        if (OpenObjective(quest) is not { } next) return StringReplace.Replace(quest.Description);
        // Some servers put also what a quest wants into the loot bag, where it does not count yet.
        int won = Loot.Bag.getLootList().Where(item => item.ID == next.WantedItem).Sum(static item => item.Quantity);
        return next.DisplayMessage + (won > 0 ? $" ({won} in the loot)" : "");
    }

    static string? GetReadyToTurnInText(Quest quest) => !quest.IsReadyForTurnin() ? null
        : "<color=yellow><size=19>"
            + (quest.TurnInType == Quest.TurnInTypes.NPC ? "Talk to " + quest.TurnInNPCName : "Ready to turn in!") + "</size></color>";

    /// <summary>Lists all accepted quests, the followed one first, while the player wants to see them.</summary>
    void CheckMultiQuests()
    {
        var followed = CurrentQuest;
        multiGroup.IsActive = buttonHideMulti.IsActive = followed != null && multiQuestsShown;
        buttonShowMulti.IsActive = followed != null && !multiQuestsShown;
        if (!multiGroup.IsActive) return;
        multiQuestString.Text =
            string.Concat(PlayerQuestData.Mine.Accepted.OrderBy(quest => quest != followed).Select(QuestToString));
    }

    static string QuestToString(Quest quest) => $"<color=#00FF00>{StringReplace.Replace(quest.Name)}</color>\n   "
        + $"{OpenObjective(quest)?.DisplayMessage ?? "Ready for turn in"}\n";

    [Bindable] public void Button_ShowMultiQuests() => SetMultiQuestState(true);
    [Bindable] public void Button_HideMultiQuests() => SetMultiQuestState(false);

    void SetMultiQuestState(bool shown)
    {
        multiQuestsShown = shown;
        CheckMultiQuests();
    }

    /// <summary>Tells how far an objective is now. A quest that turns itself in has its own news.</summary>
    public static void NotifyQuest(Quest quest, QuestObj told)
    {
        if (quest.AutoTurnIn && quest.IsReadyForTurnin()) return;
        foreach (var objective in quest.Turnins)
            if (objective.QOID == told.ID) Instance?.Tell(new(objective.DisplayMessage, objective));
    }

    /// <summary>Lets a short text rise over the world, or shows it before the windows that cover the world.</summary>
    public static void Notify(string message)
    {
        if (GameInput.Instance.OrNull()?.IsAnyWindowOrPanelOpen() == true) UINotify.ShowError(message);
        else Instance?.Tell(new(message, null));
    }

    /// <summary>Of each objective only the latest counts.</summary>
    void Tell(News it)
    {
        if (it.Objective != null) news.RemoveAll(other => other.Objective == it.Objective);
        news.Add(it);
    }

    /// <summary>One after the other. They wait for the end of a talk, and for the ribbon of a completed quest.</summary>
    protected override void OnUpdate()
    {
        MakeRoom();
        if (news.Count == 0 && !notice.IsAlive() || RewardTextPanel is not { IsActiveInScene: true } place) return;
        if (place.GetBelow<UIQuestComplete>() != null)
        {
            notice.OrNull()?.Destroy();
            news.RemoveAll(static it => it.Objective is { IsDone: true });
        }
        else if (news.Count > 0 && (Clock.Now >= nextNotice || news[0].Objective is { } same && same == told.Objective)) ShowNext(place);
    }

    void ShowNext(SceneObject place)
    {
        notice.OrNull()?.Destroy();
        (told, nextNotice) = (news[0], Clock.Now + NoticeGap);
        news.RemoveAt(0);
        notice = Templates.Make("UI/QuestRewardText", place.Transform);
        if (notice == null) return;
        notice.Destroy(NoticeTime);
        if (notice.GetBelow<TextLabel>(true) is { } text) text.Text = told.Text;
        if (told.Objective != null && notice.GetBelow<Image>(true) is { } plate) plate.Sprite = progressRibbon;
    }

    void MakeRoom()
    {
        float goal = !UINotify.IsAtTop ? 0 : PhonePlace.IsPhone ? -BelowNoticesOnPhone : -BelowNotices;
        if (RewardTextPanel?.Transform is UiRect panel && panel.Place.Y != goal)
            panel.Place = panel.Place with { Y = Num.MoveTowards(panel.Place.Y, goal, MoveSpeed * Clock.Delta) };
    }

    /// <summary>Opens the page of the followed quest.</summary>
    /// <returns>False when there is none.</returns>
    public static bool OpenTrackedQuest()
    {
        if (Instance == null || CurrentQuest is not { } quest || UIQuestDetail.Instance != null) return false;
        UIQuestDetail.Open(quest, QuestMode.Log);
        return true;
    }

    /// <summary>Opens the page of a quest for a map script.</summary>
    public static bool ShowQuest(int questID)
    {
        string? problem = questID < 0 ? "ShowQuest() called with questID not defined."
            : Quests.Get(questID) is not { } quest ? $"Quest with ID {questID} does not exist!"
            : !quest.isQuestAvailable() ? $"Quest {questID} is not available to accept!"
            : UIQuestDetail.Instance != null ? $"Quest {questID} cannot be shown because another quest is already showing" : null;
        if (problem != null) Log.Error(problem);
        else UIQuestDetail.Open(Quests.Get(questID)!, QuestMode.Log);
        return problem == null;
    }
}
