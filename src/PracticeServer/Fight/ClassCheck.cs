/*
 * Goes through the class data in one pass and puts mistakes into the report. Run checks classes,
 * then skills, then the belongings of a new hero. A class leads on to its passives, and a passive
 * that improves a skill sends the improved version through the same Skill check as the plain one.
 */
namespace Everglow.PracticeServer;

/// <summary>Checks classes, all skills, and what a new hero has.</summary>
sealed class ClassCheck(Report report, Names names)
{
    const string File = "classes.json";

    readonly WorldData data = names.Data;

    public void Run()
    {
        foreach (var job in data.Classes.Values) Class(job);
        foreach (var skill in data.Skills.Values) Skill(skill);
        var start = data.Start;
        foreach (int id in start.classItems.Concat(start.equipped).Concat(start.items.Keys).Append(start.quickslot)
            .Concat(data.Classes.Values.Select(job => job.weapon)))
            if (!data.Items.ContainsKey(id)) report.Bad(File, "start", $"there is no item {id}");
        // A look is kept here when no known hair has its number.
        foreach (var look in start.looks.Where(look => data.Hair.All(hair => hair.HairID != look.HairID)))
            report.Bad(File, "start", $"there is no hair {look.HairID}");
    }

    void Class(HeroClass job)
    {
        // Sorting first lets the file list the slots in any order; a missing or sixth slot still
        // fails.
        if (!job.skills.Keys.Order().SequenceEqual([0, 1, 2, 3, 4]) || job.passives.Length != 3)
            report.Bad(File, job.Name, "needs five skills in slots 0 to 4 and three passives");
        foreach (int skill in job.skills.Values.Where(skill => !data.Skills.ContainsKey(skill)))
            report.Bad(File, job.Name, $"there is no skill {skill}");
        foreach (var passive in job.passives) Passive(job, passive);
        if (data.Items[job.item].Meta != job.classID.ToString()) report.Bad(File, job.Name, "its item names another class");
    }

    void Passive(HeroClass job, Passive passive)
    {
        // Without an improvement the passive must give something. With one, the class must have
        // the skill, the skill must exist, and its graph must hold the named node with all numbers
        // that get a factor.
        if (passive.improves is not { } more)
        {
            if (passive.gives == null) report.Bad(File, passive.nam, "does nothing");
        }
        else if (!job.skills.ContainsValue(more.skill) || !data.Skills.TryGetValue(more.skill, out var skill))
            report.Bad(File, passive.nam, $"{job.Name} has no skill {more.skill}");
        else if (!new JArray(skill.Text.graph).Descendants().OfType<JObject>().Any(node => (string?)node["Name"] == more.node
            && (more.by?.Keys.All(node.ContainsKey) ?? true)))
            report.Bad(File, passive.nam, $"{skill.Text.nam} has no {more.node} to improve");
        else Skill(skill.With(more));
    }

    void Skill(SkillRules skill)
    {
        try
        {
            // Writing the graph and reading it back shows whether it survives the round trip.
            var (nodes, layout) = SkillGraph.Write(data.Forge, skill.Text.graph);
            SkillGraph.Read(data.Forge, nodes, layout);
        }
        catch (InvalidDataException e)
        {
            // A graph that fails here is not checked further.
            report.Bad(SkillCheck.File, skill.Text.nam, e.Message);
            return;
        }
        new SkillCheck(report, names).Run(skill);
    }
}
