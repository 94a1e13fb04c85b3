namespace Everglow.World;

/// <summary>A pad where players appear; its name is that of its object.</summary>
[ForArchives]
public sealed class MapSpawn : Component
{
    public bool isCheckpoint;
}

/// <summary>The position of a monster or an NPC, and the direction that it faces.</summary>
[ForArchives]
public sealed class MapMonSpawn : Component
{
    public enum Direction { LEFT, RIGHT }

    public int MonMapID;
    public Direction Facing = Direction.RIGHT;
}
