namespace Everglow.Story;

/// <summary>A panel with choices in a dialog popup.</summary>
public sealed class UIApopListManager : Component
{
    /// <summary>Its column among the panels; 2 and above are on the right.</summary>
    public int panelPosition = 1;
    /// <summary>The pointer line is shown only between these two.</summary>
    public SceneObject? leadRangeTop, leadRangeBottom;
}
