using Everglow.Engine.Text;
using Everglow.Entities;

namespace Everglow.Items;

/// <summary>The six stats that an item has from its gem.</summary>
public sealed class ItemStats : Component
{
    /// <summary>Strength, endurance, dexterity, intelligence, wisdom and luck.</summary>
    [Required] public TextLabel[] numbers = [];

    public void setItem(Item item)
    {
        int[]? stats = item.isEnhanceable() ? item.GetPattern()?.Stats : null;
        for (int i = 0; i < numbers.Length; i++)
        {
            numbers[i].Object.IsActive = stats != null;
            if (stats != null) numbers[i].Text = stats[i].ToString();
        }
    }
}
