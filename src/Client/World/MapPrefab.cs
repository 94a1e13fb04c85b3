namespace Everglow.World;

/// <summary>The root of a map; its children are the cells, of which one is shown.</summary>
public sealed class MapPrefab : StateMachine;

/// <summary>One part of a map, as much as the camera sees at once or a little more.</summary>
public sealed class MapCell : Component
{
    /// <summary>How fast people walk here, in units a second, and how large they are.</summary>
    public float entitySpeed = 14, entityScale = 1;

    /// <summary>The place of that name, or else the first one.</summary>
    public Transform? GetSpawn(string? pad)
    {
        var all = new List<MapSpawn>();
        Object.GetAllBelow(all, true);
        return (all.Find(spawn => spawn.Object.Name == pad) ?? all.FirstOrDefault())?.Transform;
    }
}

/// <summary>A place where people appear.</summary>
public sealed class MapSpawn : Component;
