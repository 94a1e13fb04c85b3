/*
 * Runs the task window between DailyTaskState, which holds the list and talks to the server, and
 * two TaskPage children that draw it. Enabling the window asks for the list, and the signals it
 * hears then lead to Rebuild, which redraws both pages from the shared state. Claim clicks go
 * through claimQueue and a single routine that keeps the spacing between requests. The result of a
 * claim frees its id in pendingClaims and asks for the list again.
 */
using Everglow.Engine.Ui;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Story;

/// <summary>The window with the tasks of the day and of the week, and their rewards.</summary>
[Window("UI/DailyWeeklytasks")]
public sealed class DailyWeeklyTasksMenu : UIWindow
{
    [Required] public TaskPage daily = null!, weekly = null!;
    [Required] public Toggle dailyTab = null!, weeklyTab = null!;
    [Required] public SceneObject dailyMark = null!, weeklyMark = null!, loadingIndicator = null!;

    /// <summary>
    /// pendingClaims holds the ids that were clicked and have no result yet. questsRequested only
    /// grows, so this window asks for a missing quest once and not at every Rebuild.
    /// </summary>
    readonly HashSet<int> pendingClaims = [], questsRequested = [];
    readonly Queue<int> claimQueue = [];
    /// <summary>
    /// Kept so that at most one of each runs at a time.
    /// </summary>
    Routine? claimRoutine, refreshRoutine;
    /// <summary>
    /// True from Reload until the next whole list arrives; meanwhile the pages are given no tasks.
    /// </summary>
    bool loading;

    [ChatCommand("dailies", Access = Access.Developer)]
    static void Open()
    {
        if (GameWindows.Find<DailyWeeklyTasksMenu>() is { } window) window.Reload();
        else GameWindows.Open<DailyWeeklyTasksMenu>();
    }

    /// <summary>Shows a task as finished, on this client only.</summary>
    [ChatCommand("completetask", Access = Access.Developer)]
    static void HandleCompleteTask(string[] words)
    {
        if (!int.TryParse(words.ElementAtOrDefault(1), out int id)) ChatLines.Warn("Usage: /completetask <id>");
        else if (GameWindows.Find<DailyWeeklyTasksMenu>() == null || DailyTaskState.Get(id) is not { } task)
            ChatLines.Warn($"No task with id {id}. Tasks only exist while /dailies is open.");
        else
        {
            // The 0 leaves the target as it is, because SetProgress takes over only a target above
            // 0.
            DailyTaskState.SetProgress(id, task.TargetQty, 0);
            ChatLines.Notice($"Completed task {id}: {task.Objective}");
        }
    }

    protected override void OnCreated()
    {
        (daily.notification, weekly.notification) = (dailyMark, weeklyMark);
        foreach (var page in new[] { daily, weekly }) page.Connect(OnClaimClicked, OnGoClicked);
        dailyTab.Changed.Add(ShowDaily);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Hear(DailyTaskState.OnTasksChanged, () =>
        {
            loading = false;
            Rebuild();
        });
        Hear(DailyTaskState.OnTaskUpdated, _ => Rebuild());
        Hear(DailyTaskState.OnClaimResult, OnClaimResult);
        Hear(Quests.OnQuestUpdated, Rebuild);
        ShowDaily(dailyTab.IsOn);
        Reload();
    }

    protected override void OnUpdate()
    {
        // Asks again while the list or the outcome of a claim is still open. Refresh notes the
        // time when it sends, which ends IsOverdue, so this does not send in each frame.
        if ((loading || DailyTaskState.HasUnansweredClaims) && DailyTaskState.IsOverdue) RequestRefresh();
    }

    void ShowDaily(bool on) => (daily.Object.IsActive, weekly.Object.IsActive) = (on, !on);

    /// <summary>Asks the server for the tasks anew.</summary>
    public void Reload()
    {
        loading = true;
        Rebuild();
        RequestRefresh();
    }

    void RequestRefresh()
    {
        // A refresh that is already waiting serves later callers too.
        if (refreshRoutine is not { IsRunning: true }) refreshRoutine = Run(RefreshWhenAllowed());
    }

    static IEnumerator<Wait> RefreshWhenAllowed()
    {
        // Asked 0.5 seconds after the last request, with a spacing of 1.25, it waits 0.75 seconds.
        if (DailyTaskState.RefreshWait is > 0 and var wait) yield return Wait.RealSeconds(wait);
        DailyTaskState.Refresh();
    }

    void Rebuild()
    {
        loadingIndicator.IsActive = loading;
        var tasks = loading ? [] : DailyTaskState.Tasks;
        daily.Show(tasks, CanGo, pendingClaims);
        weekly.Show(tasks, CanGo, pendingClaims);
        RequestMissingQuests(tasks);
    }

    void RequestMissingQuests(IReadOnlyList<DailyTaskInfo> tasks)
    {
        // Add stands last, so only quests that are really missing are noted. It returns false for
        // an id noted before, which also drops duplicates within one list.
        int[] missing = [.. tasks.Select(static task => task.QuestTarget)
            .Where(id => id > 0 && Quests.Get(id) == null && questsRequested.Add(id))];
        if (missing.Length > 0) Tellum.Instance?.sendRequest(new RequestGetQuests(missing));
    }

    void OnClaimClicked(int id)
    {
        // Add fails on a second click, so an id is queued only once while its claim is open.
        if (DailyTaskState.Get(id) is not { ReadyToClaim: true } || !pendingClaims.Add(id)) return;
        claimQueue.Enqueue(id);
        Rebuild();
        if (claimRoutine is not { IsRunning: true }) claimRoutine = Run(SendClaims());
    }

    IEnumerator<Wait> SendClaims()
    {
        while (claimQueue.Count > 0)
        {
            if (DailyTaskState.ClaimWait is > 0 and var wait) yield return Wait.RealSeconds(wait);
            int id = claimQueue.Dequeue();
            // False means that nothing is under way and no result will come, so the id is freed
            // here. Otherwise OnClaimResult frees it.
            if (!DailyTaskState.Claim(id)) pendingClaims.Remove(id);
        }
        Rebuild();
    }

    void OnClaimResult(ResponseTaskClaim answer)
    {
        // Also reached for claims that got no answer, once SetTasks settles them from the next
        // list.
        pendingClaims.Remove(answer.TaskID);
        if (!answer.Success) UINotify.ShowError(string.IsNullOrEmpty(answer.msg) ? "Unable to claim that task right now." : answer.msg, 1);
        Rebuild();
        RequestRefresh();
    }

    /// <summary>Where a quest is turned in once it is ready, else where it is given.</summary>
    static (string? Map, string? Frame, string? Pad, string? NPC) GoDestination(Quest? quest) => quest switch
    {
        null => default,
        { TurnInMapName: { Length: > 0 } map } when PlayerQuestData.Mine.isQuestAccepted(quest.ID) && quest.IsReadyForTurnin() => (map,
            quest.TurnInFrame, quest.TurnInPad, quest.TurnInNPCName),
        _ => (quest.MapName, quest.Frame, quest.Pad, quest.NPCName),
    };

    /// <summary>
    /// A quest that is not known yet has no destination, so the button stays hidden until a later
    /// Rebuild finds it.
    /// </summary>
    static bool CanGo(DailyTaskInfo task) => !string.IsNullOrEmpty(GoDestination(Quests.Get(task.QuestTarget)).Map);

    void OnGoClicked(int id)
    {
        if (DailyTaskState.Get(id) is not { } task || Quests.Get(task.QuestTarget) is not { } quest
            || GoDestination(quest) is not { Map: { Length: > 0 } map } to)
            return;
        bool isHere = map.Equals(Area.areaData?.strMapName, StringComparison.OrdinalIgnoreCase);
        string question = isHere && !string.IsNullOrEmpty(to.NPC) ? $"Go to {Util.ToTitleCase(to.NPC)}?"
            : $"Go to map <b>{Util.ToTitleCase(map)}</b> to do the quest \"<b>{quest.Name}</b>\"?";
        UIConfirmation.Ask("Go to Quest", question, "Go", () =>
        {
            Area.TravelTo(map, to.Frame, to.Pad);
            // The window may be gone by the time the player answers.
            if (this.IsAlive()) GameWindows.Close(Object);
        }, "Stay");
    }
}
