namespace Everglow.Story;

/// <summary>A panel with choices in a dialog popup.</summary>
public sealed class UIApopListManager : Component
{
    /// <summary>Its column among the panels; 2 and above stand on the right.</summary>
    public int panelPosition = 1;
    /// <summary>Between these two its pointer line may show.</summary>
    public SceneObject? leadRangeTop, leadRangeBottom;
}
