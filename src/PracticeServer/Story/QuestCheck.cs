/*
 * Looks for numbers and references in the quest, task and achievement data that do not fit
 * together, and hands its findings to one shared Report. Run is the way in: it goes through the
 * quests one by one, each with its chain of earlier quests, its people, objectives and rewards,
 * and then through the tasks and the achievements. The data is only read, so no check relies on an
 * earlier one having run.
 */
namespace Everglow.PracticeServer;

/// <summary>Checks quests, tasks and achievements.</summary>
sealed class QuestCheck(Report report, Names names)
{
    const string File = "quests.json";
    const int TaskCoin = 104072;

    readonly WorldData data = names.Data;

    public void Run()
    {
        // The hero's Used pairs hold a QOID without its quest, and the hear command searches all
        // quests for one, so two quests must not share it.
        report.Unique(File, "objectives", data.Quests.Values.SelectMany(q => q.turnin).Select(o => o.QOID));
        foreach (var quest in data.Quests.Values) Quest(quest, $"{quest.QuestID} {quest.Name}");
        report.Missing("kinds of objective", Enum.GetValues<ObjectiveKind>(), names.Objectives.Values.Select(o => o.QOType));
        report.Missing("kinds of reward", Enum.GetValues<RewardKind>(), data.Quests.Values.SelectMany(q => q.Rewards.Keys));
        Tasks();
        report.Unique("achievements.json", "mask and index", data.Achievements.Select(a => $"{a.mask} {a.index}"));
        // The index must lie from 0 to 31, both included. A quest or placed item is looked up only
        // if the condition names one.
        foreach (var achievement in data.Achievements)
            if (achievement.index is < 0 or > 31 || achievement.when.quest is { } quest && !data.Quests.ContainsKey(quest)
                || achievement.when.placed is { } item && !data.Items.ContainsKey(item))
                report.Bad("achievements.json", achievement.name, "cannot be earned");
    }

    void Quest(Quest quest, string entry)
    {
        Chain(quest, entry);
        if (quest.Class > 0 && !names.Numbers["classes"].Contains(quest.Class)) report.Bad(File, entry, "there is no such class");
        if (!Offers(quest.NPCID, quest)) report.Bad(File, entry, $"no button of {Name(quest.NPCID)} lists it");
        // Only a quest that ends with a person other than its giver needs this second button.
        if (quest.TurnInType == TurnIn.Person && quest.Taker != quest.NPCID && !Offers(quest.Taker, quest))
            report.Bad(File, entry, $"no button of {Name(quest.Taker)} lists it, to take it back");
        if (quest.SagaStartDialogID > 0 && !data.Cutscenes.cutscenes.ContainsKey(quest.SagaStartDialogID.ToString()))
            report.Bad(File, entry, "there is no such cutscene");
        if (quest.StorylineID != 0 && !data.Storylines.ContainsKey(quest.StorylineID))
            report.Bad(File, entry, "there is no such storyline");
        // Place returns the problem as text, or null if there is none. "Spawn" is the pad that
        // Quests.Record sends with the place.
        if (quest.place is { } place && names.Place(place, "Spawn") is { } problem) report.Bad(File, entry, problem);
        foreach (var objective in quest.turnin) Objective(objective, entry);
        foreach (var reward in quest.Rewards.Values.SelectMany(r => r))
            if (!data.Items.ContainsKey(reward.ID) || reward.Rate is <= 0 or > 1) report.Bad(File, entry, $"cannot give item {reward.ID}");
    }

    /// <summary>
    /// Follows prevQuest back until it is zero or negative. Each earlier level is compared with
    /// that of the quest at the start, so a level 5 quest anywhere before a level 3 one is
    /// reported. 'seen' ends a circle: with 1 after 2 and 2 after 1, the walk from 1 visits 2, then
    /// 1, and stops when it meets 2 again.
    /// </summary>
    void Chain(Quest quest, string entry)
    {
        var seen = new HashSet<int>();
        for (int id = quest.prevQuest; id > 0; id = data.Quests[id].prevQuest)
        {
            if (!data.Quests.TryGetValue(id, out var earlier)) { report.Bad(File, entry, $"there is no quest {id}"); return; }
            if (!seen.Add(id)) { report.Bad(File, entry, "the chain runs in a circle"); return; }
            if (earlier.Level > quest.Level) report.Bad(File, entry, "asks for less than the quest before it");
        }
    }

    /// <summary>
    /// A missing dialog, or a button without targets, gives null, which the comparisons with true
    /// turn into false.
    /// </summary>
    bool Offers(int person, Quest quest) => data.Dialogs.dialogs.GetValueOrDefault(person.ToString())?.Buttons
        .Any(b => b.action == ButtonAction.ShowQuests && b.targets?.Contains(quest.QuestID) == true) == true;

    string Name(int person) => data.Kinds.GetValueOrDefault(person)?.Name ?? person.ToString();

    void Objective(Objective objective, string entry)
    {
        foreach (string what in objective.Refs)
        {
            // Machines, dialogs and cutscenes are looked up by the text itself, the other kinds by
            // number. Text that is no number becomes -1 here.
            int number = int.TryParse(what, out int n) ? n : -1;
            bool exists = objective.QOType switch
            {
                ObjectiveKind.Item => data.Items.ContainsKey(number), ObjectiveKind.Kill => names.Numbers["monsters"].Contains(number),
                ObjectiveKind.Machine => data.Machines.ContainsKey(what), ObjectiveKind.Listen => data.Kinds.ContainsKey(number),
                ObjectiveKind.Dialog => data.Dialogs.dialogs.ContainsKey(what), _ => data.Cutscenes.cutscenes.ContainsKey(what)
            };
            if (!exists) report.Bad(File, entry, $"{objective.Name}: there is nothing called {what}");
        }
        // Two names in RefIDs allow a Quantity of 2 at most.
        if (objective.QOType == ObjectiveKind.Machine && objective.Quantity > objective.Refs.Length)
            report.Bad(File, entry, $"{objective.Name}: there are too few machines");
        // Hear advances the objective only when a button sends its QOID, so a missing dialog is
        // reported here just like a missing button.
        if (objective.QOType == ObjectiveKind.Listen
            && data.Dialogs.dialogs.GetValueOrDefault(objective.Refs[0])?.Buttons.Any(b => b.strData == $"/hear {objective.QOID}") != true)
            report.Bad(File, entry, $"{objective.Name}: the dialog never says so");
    }

    void Tasks()
    {
        const string file = "tasks.json";
        var tasks = data.Tasks.tasks;
        if (data.Tasks.RewardItemID != TaskCoin) report.Bad(file, "RewardItemID", $"the client counts item {TaskCoin} as the tasks' coin");
        report.Unique(file, "TaskID", tasks.Select(t => t.TaskID));
        report.Missing("kinds of task", Enum.GetValues<TaskKind>(), tasks.Select(t => t.TaskType));
        foreach (var task in tasks)
        {
            string entry = $"{task.TaskID} {task.Name}";
            // "*" stands for any target and leaves nothing to look up. A kind without a case below
            // may have no other value, since its targets count as missing.
            foreach (string target in task.TargetIDs == "*" ? [] : task.TargetIDs.Split(','))
                if (!(task.TaskType switch
                {
                    TaskKind.KillBoss => names.Numbers["monsters"].Contains(int.Parse(target)),
                    TaskKind.GotoMap => names.Numbers["maps"].Contains(int.Parse(target)),
                    TaskKind.CompleteQuest => data.Quests.ContainsKey(int.Parse(target)),
                    TaskKind.OpenApop => data.Dialogs.dialogs.ContainsKey(target), _ => false
                }))
                    report.Bad(file, entry, $"there is nothing called {target}");
            // The count includes this task, which Tasks.Claim does not count towards itself. Of
            // five daily tasks it can therefore ask for four at most.
            if (task.TaskType == TaskKind.CompletedTasks && task.TargetQty >= tasks.Count(t => t.TimeType == task.TimeType))
                report.Bad(file, entry, "asks for more tasks than there are");
        }
    }
}
