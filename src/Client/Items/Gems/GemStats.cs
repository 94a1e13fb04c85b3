using Everglow.Engine.Text;

namespace Everglow.Items;

/// <summary>The six stats of a gem.</summary>
public sealed class GemStats : Component
{
    /// <summary>Strength, endurance, dexterity, intelligence, wisdom and luck.</summary>
    [Required] public TextLabel[] numbers = [];

    /// <param name="stats">The stats in the order of the numbers.</param>
    /// <param name="before">Those that they are compared with.</param>
    public void Show(int[] stats, int[]? before = null)
    {
        for (int i = 0; i < numbers.Length; i++) numbers[i].Text = GemWords.FormatStatWithDiff(stats[i], (before ?? stats)[i]);
    }
}
