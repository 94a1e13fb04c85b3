namespace Everglow.World;

/// <summary>Marks a position for the makers of maps.</summary>
[ForArchives]
public sealed class MapIndicator : Component;

/// <summary>The dialog (apop) of a place.</summary>
[ForArchives]
public sealed class MapApopButtonData : Component
{
    public int ApopID;
}
