using Everglow.Entities;

namespace Everglow.Story;

/// <summary>An item that a quest may give.</summary>
public sealed class QuestRewardItem : Item
{
    /// <summary>The chance, 0 to 1.</summary>
    public float Rate;
    public bool Hidden;
}
