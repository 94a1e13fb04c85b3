using Newtonsoft.Json.Linq;

namespace Everglow.Skills;

/// <summary>The skills of the player's class, and those that the staff's skill editor works on.</summary>
public sealed class CharacterClass
{
    /// <summary>Raised when the skills on the bar have changed.</summary>
    public static Signal SkillsChanged { get; } = new();

    /// <summary>By the slot on the skill bar.</summary>
    public Dictionary<int, Skill> Skills { get; private set; } = [];

    public void setSkills(Dictionary<int, ResponseActions.SkillData>? list)
    {
        Skills = (list ?? []).ToDictionary(static entry => entry.Key, static entry => new Skill(entry.Value, entry.Key));
        SkillsChanged.Raise();
    }

    /// <summary>Puts another skill into a slot, or empties it.</summary>
    public void setSkill(int slot, ResponseActions.SkillData? skill)
    {
        if (skill == null) Skills.Remove(slot);
        else Skills[slot] = new(skill, slot);
        SkillsChanged.Raise();
    }

    public Skill? getSkill(int slot) => Skills.GetValueOrDefault(slot);

    public static Signal OnNodesLoaded { get; } = new();
    /// <summary>Raised with the id of the changed skill, or with -1 after one was deleted.</summary>
    public static Signal<int> OnSuccess { get; } = new();
    public static Signal<string> OnErrorMessage { get; } = new();

    /// <summary>The palettes of the editor by name.</summary>
    [field: PerVisit] public static Dictionary<string, JObject?>? SkillNodes { get; set; }
    /// <summary>For each class its "Skills": skill ids by slot.</summary>
    [field: PerVisit] public static JObject? ClassNodes { get; set; }
    [field: PerVisit] public static JObject? SkillGuides { get; set; }
    [field: PerVisit] public static Dictionary<int, Skill>? AllSkills { get; set; }

    static CharacterClass() => Visit.AtEnd(ClearStaticEvents);

    public static void ClearStaticEvents()
    {
        OnNodesLoaded.Clear();
        OnSuccess.Clear();
        OnErrorMessage.Clear();
    }

    internal static void RaiseNodesLoaded() => OnNodesLoaded.Raise();
    internal static void RaiseSuccess(int skill) => OnSuccess.Raise(skill);
    internal static void RaiseErrorMessage(string message) => OnErrorMessage.Raise(message);

    /// <summary>Takes over a skill from a message. Before all of them were told, one alone would seem to be all.</summary>
    internal static void Put(int id, JObject? data)
    {
        if (id >= 0) AllSkills?[id] = data?.ToObject<Skill>(Wire.Serializer) ?? new();
    }
}
