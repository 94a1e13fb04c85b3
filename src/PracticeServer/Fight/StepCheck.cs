namespace Everglow.PracticeServer;

/// <summary>Checks steps of attacks and requirements, in whichever file they are.</summary>
sealed class StepCheck(Report report, Names names)
{
    static readonly string[] effectKeys = ["VFX", "DetransformVFX", "SpellGraphic", "SpellImpact", "Particle", "Prefab", "CollectPrefab",
        "Graphic"];
    static readonly string[] poseKeys = ["Animation", "CastAnimation", "FinishAnimation", "DuringAnimation", "CompletedAnimation"];
    static readonly string[] soundKeys = ["Sound", "ImpactSound", "SpawnSound", "CollectSound", "DetransformSFX"];

    public void Step(string file, string entry, JObject step, Dictionary<string, string[]> table)
    {
        string name = (string?)step["Name"] ?? "";
        if (!table.TryGetValue(name, out string[]? needed)) { report.Bad(file, entry, $"unknown step '{name}'"); return; }
        foreach (string key in needed.Where(k => step[k] == null)) report.Bad(file, entry, $"{name} needs {key}");
        foreach (string key in effectKeys)
            if ((string?)step[key] is { } effect && !names.Client.Effects.Contains(effect))
                report.Bad(file, entry, $"{name}: there is no effect {effect}");
        foreach (string key in soundKeys)
            if (Unknown(step[key], names.Client.Sounds) is { } sounds) report.Bad(file, entry, $"{name}: there is no sound {sounds}");
        // Its animation is the effect that makes the sound.
        if (name == "ImpactSoundFX") return;
        foreach (string key in poseKeys)
            if ((string?)step[key] != "None" && Unknown(step[key], names.Client.Poses) is { } poses)
                report.Bad(file, entry, $"{name}: there is no pose {poses}");
    }

    /// <summary>Those things of a list that nobody knows, or null.</summary>
    static string? Unknown(JToken? list, ICollection<string> known) =>
        ((string?)list)?.Split(',').Where(thing => !known.Contains(thing)).ToList() is { Count: > 0 } unknown
            ? string.Join(", ", unknown) : null;

    public void Attack(string file, string entry, Attack attack)
    {
        foreach (var step in attack.Nodes) Step(file, entry, step, Known.Steps);
        var steps = attack.Nodes.Select(n => (string?)n["Name"]).ToList();
        // Clients show damage only if they receive it before the node that hits or moves.
        int show = steps.FindIndex(s =>
            s is "PlayerAnimation" or "SpellAnimation" or "MonsterLeap" or "MonsterRetreat" or "MonsterTeleport");
        if (show >= 0 && steps.LastIndexOf("Damage") > show)
            report.Bad(file, entry, $"Damage must stand before the {steps[show]} that shows it");
        if (steps.Contains("MoveTargets") && attack.StatusCode != StepStatus.Header)
            report.Bad(file, entry, "MoveTargets must come afterwards (StatusCode 3), so that the hit comes before the push");
        foreach (var spell in attack.Nodes.Where(n => (string?)n["Name"] == "SpellAnimation"))
            if ((string?)spell["Animation"] is { Length: > 0 } pose && !names.Client.Shots.Contains(pose))
                report.Bad(file, entry, $"the clip of {pose} has no mark ShowSpellGraphic, which sends the spell");
        if (steps.Count(s => s is "PlayerAnimation" or "SpellAnimation") > 1) report.Bad(file, entry, "has two animations in one list");
    }

    /// <summary>A requirement as in dialogs, or as for NPCs and shops, with Operator and FailMessage.</summary>
    public void Requirement(string file, string entry, Requirement wants, bool asJson = false)
    {
        var (type, data) = (wants.Type, names.Data);
        if (!Known.Requirements.TryGetValue(type, out var rule)) { report.Bad(file, entry, $"{type} can never be met"); return; }
        if (asJson)
        {
            if (wants.Operator == null || !wants.Json.ContainsKey("FailMessage"))
                report.Bad(file, entry, $"{type} needs Operator and FailMessage");
            if (wants.QuestID is { } quest && !data.Quests.ContainsKey(quest)) report.Bad(file, entry, $"there is no quest {quest}");
            return;
        }
        int number = rule.Key switch { "ItemID" => wants.ItemID, "QOID" => wants.QOID, _ => wants.ID } ?? -1;
        if (rule.Key != "" && !names.Numbers[rule.Names].Contains(number))
            report.Bad(file, entry, $"{type}: there is no {rule.Key} {number}");
        else if (rule.Names == "items" && type != "NotEquipped" && data.Items[number].HouseInventory == true)
            report.Bad(file, entry, "things of the house are never in the bag");
        if (type is "Achievement" or "NotAch" && !data.Achievements.Any(a => a.mask == wants.Val && a.index == wants.Index))
            report.Bad(file, entry, $"there is no achievement {wants.Val} {wants.Index}");
    }
}
