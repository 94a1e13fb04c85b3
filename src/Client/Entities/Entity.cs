namespace Everglow.Entities;

/// <summary>Everything that stands in the world and can be targeted.</summary>
public abstract class Entity
{
    public enum State { Dead, Alive, Combat }
    public enum EntType { Player, Monster }
    public enum Direction { Left, Right }
    /// <summary>The last one has no name.</summary>
    public enum Race { None, Human, Orc, Dragonkin, Undead, Chaos, Elemental, Seventh }
    public enum Element { None, Fire, Metal, Earth, Water, Ice, Darkness, Light, Energy, Wind }
    public enum ReactionType { neutral, Hostile, Friendly, pvpA, pvpB, NonInteractive }
}
