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

/// <summary>Marks a place for those who build maps.</summary>
public sealed class MapIndicator : Component;

/// <summary>Remembers which dialog belongs to a place.</summary>
public sealed class MapApopButtonData : Component
{
    public int ApopID;
}
