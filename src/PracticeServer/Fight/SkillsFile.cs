namespace Everglow.PracticeServer;

/// <summary>How a skill's key is used.</summary>
enum SkillAction { Regular, Auto, Flex, Hold, Channel, Parallel, Repeat }

/// <summary>All of "skills.json".</summary>
sealed record SkillsFile(string about, SkillText[] skills) : Entry;

/// <summary>A skill as it is written.</summary>
/// <param name="graph">A header for everything that starts something, with the nodes that follow it in "Next".</param>
sealed record SkillText(int id, SkillAction act, string nam, string icon, string desc, JObject[] graph);
