using System.ComponentModel;

namespace Everglow.Story;

/// <summary>The saga that a quest belongs to.</summary>
public sealed class Storyline
{
    public int ID;
    public string? Name;
    public bool MainStoryline;
    public List<int>? QuestIDs;
    [DefaultValue(-1)] public int FirstQuestID = -1;
}
