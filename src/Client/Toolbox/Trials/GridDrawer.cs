namespace Everglow.Toolbox;

/// <summary>The colour of the grid that an editor of scenes draws. The game draws nothing.</summary>
[ForArchives]
public sealed class GridDrawer : Component
{
    public Color gridColor = new(0, 1, 0);
}
