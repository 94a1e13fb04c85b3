namespace Everglow.PracticeServer;

/// <summary>Checks classes with their skills, and what a new hero has.</summary>
sealed class ClassCheck(Report report, Names names, StepCheck steps)
{
    const string File = "classes.json";

    readonly WorldData data = names.Data;

    public void Run()
    {
        foreach (var job in data.Classes.Values) Class(job);
        var start = data.Start;
        foreach (var id in start.classItems.Concat(start.equipped).Concat(start.items.Keys).Append(start.quickslot)
            .Concat(data.Classes.Values.Select(job => job.weapon)))
            if (!data.Items.ContainsKey(id)) report.Bad(File, "start", $"there is no item {id}");
    }

    void Class(HeroClass job)
    {
        if (!job.skills.Keys.Order().SequenceEqual([0, 1, 2, 3, 4]) || job.passives.Length != 3)
            report.Bad(File, job.Name, "needs five skills in slots 0 to 4 and three passives");
        if (data.Items[job.item].Meta != job.classID.ToString()) report.Bad(File, job.Name, "its item names another class");

        var known = job.skills.Values.Select(s => s.skill.id).Concat((job.spare ?? []).Select(s => s.id)).ToHashSet();
        foreach (var (slot, skill) in job.skills) Skill($"{job.Name}, {skill.skill.nam}", slot, skill, known);
    }

    void Skill(string entry, int slot, SkillRules skill, HashSet<int> known)
    {
        var held = skill.skill.act is SkillAction.Hold or SkillAction.Channel;
        foreach (var step in skill.Phases.SelectMany(phase => phase ?? []))
            if (step.igai is { } question)
            {
                steps.Step(File, entry, question.Response, Known.Questions);
                if (Known.AnsweredLater.Contains(question.Name) != (question.ReturnType == 1))
                    report.Bad(File, entry, $"{question.Name}: wrong ReturnType");
            }
            else steps.Attack(File, entry, step.Attack!);

        if (Last(skill.press)?.Wait == held) report.Bad(File, entry, "press: wrong Wait");
        if (Last(skill.release)?.Wait == false) report.Bad(File, entry, "release: wrong Wait");
        if (held != skill.release is not null) report.Bad(File, entry, "a held skill needs a release, others have none");
        foreach (var node in Names.Walk(skill.Json).Where(n => n["Name"] is not null))
        {
            if (node["Slot"] is { } other && (string?)node["Name"] != "DisableSkill" && other.ToString() != slot.ToString())
                report.Bad(File, entry, $"{node["Name"]} names slot {other}");
            if (node["Skill"]?.ToString() is { } swap && swap.StartsWith('$') && !known.Contains(int.Parse(swap.Split(':')[1])))
                report.Bad(File, entry, $"there is no skill {swap}");
        }
    }

    static Attack? Last(SkillStep[]? steps) => steps?.LastOrDefault(step => step.Attack is not null)?.Attack;
}
