namespace Everglow.Engine.Graphics;

/// <summary>Draws its object and everything below it as one item of the draw queue.</summary>
public sealed class SortingGroup : Drawable
{
    /// <summary>Whether it is sorted among everything else, and not within the group above it. Set it before the group is enabled.</summary>
    public bool IsApart { get; set; }

    internal DrawQueue Members { get; } = new();
    protected internal override bool IsGround => true;
}
