using System.ComponentModel;

namespace Everglow.Entities;

/// <summary>A gem that is not set into any equipment.</summary>
public sealed class PatternItem
{
    public int CharPatternID;
    public Pattern? pattern;
    [DefaultValue(-1)] public int LootID = -1;
}
