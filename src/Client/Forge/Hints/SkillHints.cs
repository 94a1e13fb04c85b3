using Everglow.Engine.Platform;

namespace Everglow.Forge;

/// <summary>A step of a skill that may not do what its author expects.</summary>
/// <param name="Key">The way to the node from its header. Unlike the id it tells whether the node still stands in the same place.</param>
public readonly record struct SkillHint(string NodeId, string Key, string Entry, string Rule, string Title, string Why);

/// <summary>Finds such steps, and remembers which hints staff do not want to see again.</summary>
public static class SkillHints
{
    public static List<SkillHint> Analyze(NodeGraph graph) => new HintSearch(graph).Find();

    static string PrefKey(int skillId, SkillHint hint) => $"sf.hint.{skillId}.{hint.Key}.{hint.Rule}";

    public static bool IsDismissed(int skillId, SkillHint hint) => Store.GetInt(PrefKey(skillId, hint)) == 1;

    public static void Dismiss(int skillId, SkillHint hint)
    {
        Store.SetInt(PrefKey(skillId, hint), 1);
        Store.Save();
    }
}
