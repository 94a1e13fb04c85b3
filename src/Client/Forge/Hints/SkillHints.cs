using Everglow.Engine.Platform;
using Everglow.Skills;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

/// <summary>Finds steps of a skill that may not do what their author expects.</summary>
public static partial class SkillHints
{
    /// <param name="Key">The way to the node from its header. Unlike the id it tells whether the node still stands there.</param>
    public readonly record struct Hint(string NodeId, string Key, string Entry, string Rule, string Title, string Why);

    /// <param name="skillId">The skill whose graph it is; its classes decide which effects are seen.</param>
    public static List<Hint> Analyze(NodeGraph graph, int skillId = 0) => new Run(graph, ClassesWith(skillId)).Find();

    static IEnumerable<JProperty> ClassesWith(int skill) => CharacterClass.ClassNodes?.Properties()
        .Where(it => SfClassSlots.Slots(it.Name)?.Properties().Any(slot => slot.Value.ToString() == $"{skill}") == true) ?? [];

    static string PrefKey(int skillId, Hint hint) => $"sf.hint.{skillId}.{hint.Key}.{hint.Rule}";

    public static bool IsDismissed(int skillId, Hint hint) => ServerStore.GetText(PrefKey(skillId, hint)) == "1";

    public static void Dismiss(int skillId, Hint hint)
    {
        ServerStore.SetText(PrefKey(skillId, hint), "1");
        Store.Save();
    }
}
