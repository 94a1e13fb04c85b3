using Everglow.Entities;
using Everglow.World;

namespace Everglow.Story;

/// <summary>The player's quests: those accepted, how far they are, and those completed.</summary>
/// <remarks>The server decides; this follows its answers.</remarks>
public sealed class PlayerQuestData
{
    /// <summary>Completed quests, one bit each, and when a period ends that makes them new again.</summary>
    sealed class Completed(IEnumerable<byte>? bits, DateTime? reset = null, Func<DateTime, DateTime>? next = null)
    {
        readonly byte[] bits = [.. bits ?? []];
        DateTime? reset = reset?.ToUniversalTime();

        /// <summary>The byte of a quest is counted from the end.</summary>
        int Place(int id) => id < 0 ? -1 : bits.Length - 1 - (id >> 3);

        public bool this[int id]
        {
            get
            {
                CheckPeriodReset();
                return Place(id) is >= 0 and var at && (bits[at] >> (id & 7) & 1) == 1;
            }
        }

        public void Set(int id)
        {
            CheckPeriodReset();
            if (Place(id) is >= 0 and var at) bits[at] |= (byte)(1 << (id & 7));
        }

        void CheckPeriodReset()
        {
            if (next == null || reset == null || DateTime.UtcNow < reset) return;
            Array.Clear(bits);
            while (DateTime.UtcNow >= reset && reset.Value.Year < DateTime.MaxValue.Year)
                reset = reset > DateTime.MinValue.AddYears(1) ? next(reset.Value) : next(DateTime.UtcNow);
        }
    }

    readonly Dictionary<int, Quest> questsAccepted = [];
    readonly Dictionary<int, QuestObj> questObjectives = [];
    /// <summary>How and when the completion of quests was told since they were accepted.</summary>
    readonly Dictionary<int, (ResponseQuestComplete Answer, float At)> turnedIn = [];
    /// <summary>Quests accepted again after their completion.</summary>
    readonly HashSet<int> again = [];
    Completed always = new(null), daily = new(null), weekly = new(null), monthly = new(null);

    /// <summary>Those of this client's player; empty until the server tells them.</summary>
    [field: PerVisit] public static PlayerQuestData Mine { get; private set; } = new();

    /// <summary>Raised with an objective that came further.</summary>
    public static Signal<QuestObj> OnQuestObjectiveUpdated { get; } = new();
    public static Signal<int> OnRemovedQuest { get; } = new();

    public IReadOnlyCollection<Quest> Accepted => questsAccepted.Values;

    public static void Refresh() => Game.Instance?.RefreshQuests.Raise();

    /// <summary>Takes the whole state. The quests must be loaded already.</summary>
    public static void Load(ResponseQuestData told)
    {
        Mine = new()
        {
            always = new(told.questsCopmlete), daily = Days(told.questsCompleteDaily, told.nextDailyReset),
            weekly = Weeks(told.questsCompleteWeekly, told.nextWeeklyReset),
            monthly = Months(told.questsCompleteMonthly, told.nextMonthlyReset),
        };
        foreach (var objective in told.questObjectives ?? []) Mine.questObjectives[objective.ID] = objective;
        foreach (int id in told.questsAccepted ?? [])
            if (Quests.Get(id) is { } quest) Mine.questsAccepted[id] = quest;
    }

    public void UpdateQuestBits(ResponseResetQuestBits told)
    {
        always = new(told.qComplete);
        daily = Days(told.qCompleteDaily, told.nextDailyReset);
        weekly = Weeks(told.qCompleteWeekly, told.nextWeeklyReset);
        monthly = Months(told.qCompleteMonthly, told.nextMonthlyReset);
    }

    static Completed Days(List<byte>? bits, DateTime reset) => new(bits, reset, static time => time.AddDays(1));
    static Completed Weeks(List<byte>? bits, DateTime reset) => new(bits, reset, static time => time.AddDays(7));
    static Completed Months(List<byte>? bits, DateTime reset) => new(bits, reset, static time => time.AddMonths(1));

    Completed BitsFor(int id) => Quests.Get(id)?.ResetType switch
    {
        Quest.QuestResetType.Daily => daily, Quest.QuestResetType.Weekly => weekly, Quest.QuestResetType.Monthly => monthly, _ => always,
    };

    public bool isQuestComplete(int id) => BitsFor(id)[id];
    public void setQuestComplete(int id) => BitsFor(id).Set(id);

    /// <summary>Turns a quest in without the player's doing.</summary>
    public static void CompleteQuest(int id) => PendingRequests.Insist(new RequestTryQuestComplete(id), () => !Mine.isQuestComplete(id));

    /// <summary>Takes the news that a quest was turned in.</summary>
    /// <returns>False when it is no news: the answer may come twice, or only after the player has begun the same quest again.</returns>
    internal bool TurnIn(ResponseQuestComplete answer)
    {
        setQuestComplete(answer.ID);
        if (again.Contains(answer.ID) && GetQuest(answer.ID)?.IsReadyForTurnin() == false && !PendingRequests.WasAskedFor(answer))
            return false;
        // The request may have been sent twice, and each time answered.
        float now = Host.Current.Clock.Unscaled;
        bool isEcho = turnedIn.TryGetValue(answer.ID, out var before) && now < before.At + 2 * PendingRequests.Patience
            && (before.Answer.Title, before.Answer.Message) == (answer.Title, answer.Message);
        turnedIn[answer.ID] = (answer, now);
        return !isEcho;
    }

    public bool isQuestAccepted(int id) => questsAccepted.ContainsKey(id);
    public Quest? GetQuest(int id) => questsAccepted.GetValueOrDefault(id);

    /// <summary>Asks the server for a quest; it is accepted when the answer says so.</summary>
    public void acceptQuest(Quest? q)
    {
        if (q == null || isQuestAccepted(q.QuestID) || !q.isQuestAvailable()) return;
        // The server may have accepted it although its answer was lost. Asked again, it tells how far the quest is.
        PendingRequests.Insist(new RequestQuestAccept(q.QuestID), () => !Mine.isQuestAccepted(q.QuestID));
    }

    /// <returns>Whether the quest was not accepted before.</returns>
    public bool ConfirmedQuestAccept(Quest q)
    {
        if (turnedIn.Remove(q.QuestID)) again.Add(q.QuestID);
        return questsAccepted.TryAdd(q.QuestID, q);
    }

    public void removeAcceptedQuest(int id)
    {
        if (!questsAccepted.ContainsKey(id)) return;
        clearAllObjectives(id);
        questsAccepted.Remove(id);
        OnRemovedQuest.Raise(id);
        Refresh();
    }

    public QuestObj? getQuestObjective(int id) => questObjectives.GetValueOrDefault(id);
    public int getObjectiveQuantity(int id) => getQuestObjective(id)?.Quantity ?? 0;

    public void addQuestObjective(QuestObj q)
    {
        if (questObjectives.TryGetValue(q.ID, out var held)) held.Quantity += q.Quantity;
        else questObjectives[q.ID] = q;
        Refresh();
        OnQuestObjectiveUpdated.Raise(q);
    }

    /// <summary>Takes the progress that a reward brings. What the bag counts is not stored.</summary>
    /// <returns>The quest that came further, or null.</returns>
    public Quest? updateObjective(QuestObj q)
    {
        if (GetQuest(q.QuestID) is not { } quest)
        {
            // The server counts as soon as it has accepted a quest, although that news may still be on its way.
            if (q.ItemID == 0 && PendingRequests.WasAskedFor(new ResponseQuestAccept { QuestID = q.QuestID })) addQuestObjective(q);
            return null;
        }
        Quest? moved = null;
        if (!quest.IsReadyForTurnin())
        {
            if (q.ItemID == 0)
            {
                addQuestObjective(q);
                Game.Instance?.questObjectiveDropped.Raise((q.QuestID, q.ID));
            }
            if (q.Quantity > 0) moved = quest;
        }
        if (quest.AutoTurnIn && quest.IsReadyForTurnin()) CompleteQuest(quest.QuestID);
        return moved;
    }

    /// <summary>Starts the objectives of a quest again.</summary>
    public void clearAllObjectives(int questId)
    {
        foreach (var objective in questObjectives.Values)
            if (objective.QuestID == questId) objective.Quantity = 0;
    }

    public void clearAllObjectives() => questObjectives.Clear();

    public void turninObjective(int id, int qty)
    {
        if (getQuestObjective(id) is not { } held) return;
        held.Quantity -= qty;
        if (held.Quantity < 1) questObjectives.Remove(id);
    }

    /// <summary>Counts an item again after some were given away.</summary>
    public void turninItem(int itemId)
    {
        foreach (var objective in questObjectives.Values)
            if (objective.ItemID == itemId) objective.Quantity = Entity.myPlayerData.playerInventory.getItemQuantity(itemId);
    }

    /// <summary>Starts the objectives of a quest and of all that follow it again.</summary>
    public static void setClearedChain(int id)
    {
        var seen = new HashSet<int>();
        for (var quest = Quests.Get(id); quest != null
            && seen.Add(quest.QuestID); quest = Quests.All.FirstOrDefault(next => next.IsNextQuest(quest)))
        {
            Log.Info($"the objectives of quest {quest.QuestID} start again");
            Mine.clearAllObjectives(quest.QuestID);
        }
    }

    IEnumerable<QuestTurninItem> Objectives => questsAccepted.Values.SelectMany(static quest => quest.Turnins);

    public bool IsObjectiveComplete(int qoid) =>
        Objectives.FirstOrDefault(one => one.QOID == qoid) is { Have: > 0, IsDone: true };

    /// <summary>The objective that a map script names, or -1.</summary>
    public int GetQuestObjectiveIdByRef(string refID) => Objectives.FirstOrDefault(one => one.RefsContains(refID))?.QOID ?? -1;
    /// <summary>The objective that a machine of a map brings further: one that names it, or one that wants what it holds.</summary>
    internal QuestTurninItem? ObjectiveOfMachine(int number, string machine) =>
        Objectives.FirstOrDefault(one => one.RefsContains(machine))
            ?? Objectives.FirstOrDefault(one => one.QOID == number && one.WantedItem != null);
    internal QuestTurninItem? ObjectiveOfFilm(int film) =>
        Objectives.FirstOrDefault(one => one.QOType == QuestObjectiveType.Cutscene && one.GetRefInt(0) == film);
    public bool IsObjectiveCompleteByRef(string refID) => GetQuestObjectiveIdByRef(refID) is >= 0 and var id && IsObjectiveComplete(id);
    public bool HasAcceptedItemTurnin(int itemId) => Objectives.Any(one => one.WantedItem == itemId);

    IEnumerable<int> QuestsReadyForTurnin =>
        Accepted.Where(static quest => quest.IsReadyForTurnin()).Select(static quest => quest.QuestID);
    IEnumerable<int> CompletedObjectives => Objectives.Where(static one => one.IsDone).Select(static one => one.QOID);

    public bool HasQuestReadyForTurnin(int excludeQuestID = -1) =>
        QuestsReadyForTurnin.Any(id => id != excludeQuestID);

    /// <summary>The cutscene before a dialog that an objective asks for; -1 without one, 0 when no objective does.</summary>
    public int GetDialogForApopObjective(int apopId) => ApopObjectives(apopId).FirstOrDefault()?.GetRefInt(1) ?? 0;
    public bool HasApopQuestObjective(int apopId) => ApopObjectives(apopId).Any(one => !IsObjectiveComplete(one.QOID));
    IEnumerable<QuestTurninItem> ApopObjectives(int apopId) =>
        Objectives.Where(one => one.QOType == QuestObjectiveType.Apop && one.GetRefInt(0) == apopId);

    /// <summary>Remembers what is done, to hear afterwards what an answer of the server has added.</summary>
    public Snapshot Remember() => new(this);

    /// <summary>What was done before an answer was carried out.</summary>
    public sealed class Snapshot(PlayerQuestData data)
    {
        readonly HashSet<int> readyBefore = [.. data.QuestsReadyForTurnin], doneBefore = [.. data.CompletedObjectives];

        bool QuestBecameReadyForTurnin => data.QuestsReadyForTurnin.Any(id => !readyBefore.Contains(id));
        bool ObjectiveBecameComplete => data.CompletedObjectives.Any(id => !doneBefore.Contains(id));

        /// <summary>The sound for what is new: a quest that can be turned in, else an objective; null for neither.</summary>
        public string? NewSound =>
            QuestBecameReadyForTurnin ? "SFX_Quest_ReadyToTurnIn" : ObjectiveBecameComplete ? "SFX_Quest_ObjectiveComplete" : null;
    }
}
