namespace Everglow.World;

/// <summary>Marks a position for the makers of maps.</summary>
public sealed class MapIndicator : Component;

/// <summary>The dialog (apop) of a place.</summary>
public sealed class MapApopButtonData : Component
{
    public int ApopID;
}
