/*
 * Looks for contradictions in the loaded game data and hands each finding to the report. Run first
 * takes every kind of monster through Being, then the places where they stand through Spawns, and
 * last compares the names in the Known tables with those that the data uses. Steps, questions and
 * requirements are passed on to StepCheck.
 */
namespace Everglow.PracticeServer;

/// <summary>Checks monsters, NPCs and objects, and where they spawn.</summary>
sealed class MonsterCheck(Report report, Names names, StepCheck steps)
{
    const string File = "monsters.json";

    readonly WorldData data = names.Data;

    public void Run()
    {
        foreach (var kind in data.Kinds.Values) Being(kind);
        Spawns();
        // A list, because two of the comparisons below go through it.
        var skills = data.Skills.Values.SelectMany(skill => skill.All).ToList();
        report.Missing("steps of attacks", Known.Steps.Keys, new[] { "monsters.json", "items.json" }
            .SelectMany(file => Names.Walk(data.Files[file])).Concat(skills.SelectMany(phase => phase.Nodes))
            .Select(n => n["Name"]?.ToString() ?? ""));
        report.Missing("questions to the player's client", Known.Questions.Keys, skills.SelectMany(phase => phase.All).OfType<Ask>()
            .Select(ask => ask.Question.Name));
        // Range is kept out of this comparison.
        report.Missing("questions about monsters", Known.MonsterQuestions.Keys.Where(q => q != "Range"),
            data.Kinds.Values.SelectMany(k => k.Attacks).SelectMany(a => a.steps).Select(step => (string?)step.MonReq?["Name"] ?? ""));
    }

    void Being(Kind kind)
    {
        var (being, entry) = (kind.Being, kind.Name);
        if (being.Bundle is { } archive && !data.Archives.ContainsKey(archive)) report.Bad(File, entry, "there is no such archive");
        if (being.apopID > 0 && !data.Dialogs.dialogs.ContainsKey(being.apopID.ToString())) report.Bad(File, entry, "has nothing to say");
        // An unknown item yields null, which differs from the spot, so it is reported as well.
        foreach (var (spot, id) in being.equippedItems ?? [])
            if (data.Items.GetValueOrDefault(id)?.EquipSpot != spot) report.Bad(File, entry, $"cannot wear {id} there");
        // A rate of 1 passes, while 0 and 1.5 are reported. A drop without an ID or PatternID
        // skips that lookup.
        foreach (var drop in kind.Drops)
            if (drop.rate is <= 0 or > 1 || drop.ID is { } id && !data.Items.ContainsKey(id)
                || drop.PatternID is { } gem && !data.Gems.ContainsKey(gem))
                report.Bad(File, entry, $"drops {drop}");
        // The rules about attacks below hold only for kinds that fight.
        if (!kind.Fights) return;

        if (kind.Attacks.Length < 2) report.Bad(File, entry, "needs two attacks");
        foreach (var attack in kind.Attacks)
            foreach (var step in attack.steps)
                if (step.MonReq is { } question) steps.Step(File, $"{entry}, {attack.nam}", question, Known.MonsterQuestions);
                else steps.Attack(File, $"{entry}, {attack.nam}", step.Attack!);
    }

    void Spawns()
    {
        // Map and MonMapID together identify a spawn, so the same MonMapID may occur on different
        // maps.
        report.Unique(File, "spawns", data.Spawns.Select(s => $"{s.map} {s.MonMapID}"));
        foreach (var spawn in data.Spawns)
        {
            string entry = $"spawn {spawn.map} {spawn.MonMapID}";
            if (!data.Kinds.ContainsKey(spawn.MonID)) report.Bad(File, entry, $"there is no monster {spawn.MonID}");
            if (!names.Cells.ContainsKey($"{spawn.map}/{spawn.strFrame}")) report.Bad(File, entry, $"there is no cell {spawn.strFrame}");
            // The limits themselves are allowed: x of 30 and y of -2 pass, y of -1 does not.
            if (spawn.x is < -30 or > 30 || spawn.y is < Monsters.Front or > -2) report.Bad(File, entry, "stands off the ground");
            foreach (var wants in spawn.NPCRequirementData ?? []) steps.Requirement(File, entry, wants, true);
        }
        // Works from the other side: kinds that no spawn mentions, with HeroOfFilms as the one
        // exception.
        foreach (int id in data.Kinds.Keys.Except(data.Spawns.Select(s => s.MonID)).Except([Known.HeroOfFilms]))
            report.Bad(File, data.Kinds[id].Name, "stands nowhere");
    }
}
