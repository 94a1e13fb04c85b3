/*
 * Judges single steps, whole attacks and requirements for other checks, which pass the file and
 * entry to be named in a finding. Attack sends each node through Step and then looks at the order
 * of the nodes. Step works with whichever table of names and needed keys it is given, so attack
 * steps and monster questions share it. No state is kept between calls.
 */
using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Check;

/// <summary>Steps of attacks and requirements, wherever they stand.</summary>
sealed class StepCheck(Report report, Names names)
{
    /// <summary>
    /// Keys whose value, if present, must be a name in Known.Effects.
    /// </summary>
    static readonly string[] effectKeys = ["VFX", "DetransformVFX", "SpellGraphic", "SpellImpact", "Particle", "Prefab", "CollectPrefab", "Graphic"];
    /// <summary>
    /// Keys whose value may list several poses, parted by commas.
    /// </summary>
    static readonly string[] poseKeys = ["Animation", "CastAnimation", "FinishAnimation", "DuringAnimation", "CompletedAnimation"];

    public void Step(string file, string entry, JToken step, Dictionary<string, string[]> table)
    {
        var name = (string?)step["Name"] ?? "";
        // An unknown step has no list of needed keys, so nothing more is checked.
        if (!table.TryGetValue(name, out var needed)) { report.Bad(file, entry, $"unknown step '{name}'"); return; }
        // Only an absent key is null here. A key written with a JSON null still counts as present.
        foreach (var key in needed.Where(k => step[k] is null)) report.Bad(file, entry, $"{name} needs {key}");
        foreach (var key in effectKeys)
            if ((string?)step[key] is { } effect && !Known.Effects.Contains(effect)) report.Bad(file, entry, $"{name}: there is no effect {effect}");
        // The values under the pose keys are not compared with Known.Poses for this step, while
        // its effects above are.
        if (name == "ImpactSoundFX") return;
        // Each pose of a list must be known. "None" is let through only when it is the whole
        // value.
        foreach (var key in poseKeys)
            if ((string?)step[key] is { } poses and not "None" && !poses.Split(',').All(Known.Poses.Contains))
                report.Bad(file, entry, $"{name}: there is no pose {poses}");
    }

    public void Attack(string file, string entry, JToken attack)
    {
        // Names keep the places of their nodes, since the order is checked below by index.
        var steps = attack["Nodes"]!.Select(n => (string?)n["Name"]).ToList();
        foreach (var step in attack["Nodes"]!) Step(file, entry, step, Known.Steps);
        // Places of the nodes that show an animation, in rising order, so shows[0] is the first.
        var shows = Enumerable.Range(0, steps.Count).Where(i => steps[i] is "PlayerAnimation" or "SpellAnimation").ToList();
        // The last Damage is compared with the first animation, so that each Damage must come
        // before it. Damage, PlayerAnimation passes; the reverse gives 1 > 0 and is reported.
        // Without Damage the index is -1, which passes.
        if (shows.Count > 0 && steps.LastIndexOf("Damage") > shows[0]) report.Bad(file, entry, "Damage must stand before the animation that shows it");
        if (shows.Count > 1) report.Bad(file, entry, "has two animations in one list");
    }

    /// <summary>A requirement as a record, as dialogs have it, or in its JSON form, as people and shops have it.</summary>
    public void Requirement(string file, string entry, JToken wants, bool asJson = false)
    {
        var type = (string)wants["Type"]!;
        // Types outside the table end here, because the checks below need their rule.
        if (!Known.Requirements.TryGetValue(type, out var rule)) { report.Bad(file, entry, $"{type} can never be met"); return; }
        if (asJson)
        {
            // FailMessage must be present as a key but may be null.
            if (wants["Operator"] is null || !((JObject)wants).ContainsKey("FailMessage"))
                report.Bad(file, entry, $"{type} needs Operator and FailMessage");
            if ((int?)wants["QuestID"] is { } quest && !names.Data.Quest.ContainsKey(quest)) report.Bad(file, entry, $"there is no quest {quest}");
            return;
        }
        // An empty rule.Key means that the type refers to nothing. A missing value becomes -1 for
        // the lookup. The item is read in the next branch only after its ID was found here, so the
        // order of the two matters.
        if (rule.Key != "" && !names.Kinds[rule.Names].Contains((int?)wants[rule.Key] ?? -1))
            report.Bad(file, entry, $"{type}: there is no {rule.Key} {wants[rule.Key]}");
        else if (rule.Names == "items" && type != "NotEquipped" && (bool?)names.Data.Item[(int)wants[rule.Key]!]["HouseInventory"] == true)
            report.Bad(file, entry, "things of the house are never in the bag");
        // An achievement is found by mask and index together; the mask is compared as text, the
        // index as a number.
        if (type is "Achievement" or "NotAch" && !names.Data.Achievements["achievements"]!
            .Any(a => (string?)a["mask"] == (string?)wants["Val"] && (int)a["index"]! == (int)wants["Index"]!))
            report.Bad(file, entry, $"there is no achievement {wants["Val"]} {wants["Index"]}");
    }
}
