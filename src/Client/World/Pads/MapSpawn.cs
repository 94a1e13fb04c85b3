namespace Everglow.World;

/// <summary>A place where people appear; it goes by the name of its object.</summary>
public sealed class MapSpawn : Component
{
    public bool isCheckpoint;
}

/// <summary>Where a monster or a person of the map stands, and which way it looks.</summary>
public sealed class MapMonSpawn : Component
{
    public enum Direction { LEFT, RIGHT }

    public int MonMapID;
    public Direction Facing = Direction.RIGHT;
}
