namespace Everglow.Toolbox;

/// <summary>Marks a place for those who build maps.</summary>
public sealed class MapIndicator : Component;

/// <summary>Remembers which dialog belongs to a place.</summary>
public sealed class MapApopButtonData : Component
{
    public int ApopID;
}
