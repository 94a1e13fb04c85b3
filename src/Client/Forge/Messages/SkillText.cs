using Everglow.Skills;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

/// <summary>All that staff edit of a skill, as servers store it: its nodes and their layout are JSON.</summary>
public sealed record SkillText(Skill.ActionType Action, string Name, string Description, string Icon, string Data, string Layout)
{
    /// <summary>A skill as the server has told it last; null if it has none with that id.</summary>
    public static SkillText? Of(int id) => CharacterClass.AllSkills?.GetValueOrDefault(id) is not { } it ? null
        : new(it.Action, it.Name ?? "", it.Description ?? "", it.Icon ?? "", Write(it.Data), Write(it.ForgeData));

    public static string Write(JToken? part) => (part ?? new JArray()).ToString(Formatting.None);
}
