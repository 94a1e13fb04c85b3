namespace Everglow.PracticeServer;

/// <summary>Checks whether a skill can be played.</summary>
sealed class SkillCheck(Report report, Names names)
{
    public const string File = "skills.json";

    readonly StepCheck steps = new(report, names);

    public void Run(SkillRules skill)
    {
        var (text, entry) = (skill.Text, skill.Text.nam);
        if (!Enum.IsDefined(text.act)) report.Bad(File, entry, "there is no such type");
        if (text.graph.Length == 0) return;
        foreach (var same in text.graph.GroupBy(Moment).Where(same => same.Count() > 1))
            report.Bad(File, entry, $"there must not be two {same.Key}");
        if (skill.Press(0) == null) report.Bad(File, entry, "the first press needs an Index with the step 1");
        bool isHeld = text.act is SkillAction.Hold or SkillAction.Channel;
        if (isHeld == (skill.Release == null)) report.Bad(File, entry, "needs a KeyReleased for Hold and Channel, and for no other type");

        foreach (var step in skill.All.SelectMany(phase => phase.All))
            if (step is Ask ask) steps.Step(File, entry, ask.Question.Response, Known.Questions);
            else if (step is Deed deed) steps.Attack(File, entry, deed.Attack(deed.Nodes));
        foreach (var node in skill.All.SelectMany(phase => phase.Nodes))
            switch ((string?)node["Name"])
            {
                case "SwapSkill" when !names.Data.Skills.ContainsKey((int?)node["Skill"] ?? 0):
                    report.Bad(File, entry, $"there is no skill {node["Skill"]}");
                    break;
                case "MonTransform" when !names.Data.Archives.ContainsKey((int?)node["Bundle"] ?? 0):
                    report.Bad(File, entry, $"there is no archive {node["Bundle"]}");
                    break;
                case "Restrict" when (string?)node["ReleaseMode"] is null or "AtTime" && node["Time"] == null:
                    report.Bad(File, entry, "Restrict needs the time at which it ends");
                    break;
                case "SetSkillIndex" when (int?)node["Slot"] is not >= 0 && skill.Press((int?)node["Index"] ?? 0) == null:
                    report.Bad(File, entry, $"there is no Index with the step {(int?)node["Index"] + 1}");
                    break;
            }
    }

    static string? Moment(JObject header) => (string?)header["Name"] is var name && name == "Index"
        ? $"Index with the step {((int?)header["Value"] ?? 0) + 1}" : name;
}
