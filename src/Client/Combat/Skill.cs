namespace Everglow.Combat;

/// <summary>One skill of a class.</summary>
public sealed class Skill
{
    public enum ActionType { Regular, Auto, Flex, Hold, Channel, Parallel, Repeat }
}
