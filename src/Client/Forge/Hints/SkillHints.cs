using Everglow.Engine.Platform;

namespace Everglow.Forge;

/// <summary>Finds steps of a skill that may not do what their author expects.</summary>
public static partial class SkillHints
{
    /// <param name="Key">The way to the node from its header. Unlike the id it tells whether the node still stands there.</param>
    public readonly record struct Hint(string NodeId, string Key, string Entry, string Rule, string Title, string Why);

    public static List<Hint> Analyze(NodeGraph graph) => new Run(graph).Find();

    static string PrefKey(int skillId, Hint hint) => $"sf.hint.{skillId}.{hint.Key}.{hint.Rule}";

    public static bool IsDismissed(int skillId, Hint hint) => ServerStore.GetText(PrefKey(skillId, hint)) == "1";

    public static void Dismiss(int skillId, Hint hint)
    {
        ServerStore.SetText(PrefKey(skillId, hint), "1");
        Store.Save();
    }
}
