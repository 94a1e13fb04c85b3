namespace Everglow.Engine.Graphics;

/// <summary>Draws its object and everything below it as one item of the draw queue.</summary>
public sealed class SortingGroup : Drawable
{
    internal DrawQueue Members { get; } = new();
    protected internal override bool IsGround => true;
}
