namespace Everglow.Engine.Graphics;

/// <summary>Makes everything drawn here and below one item of the draw queue.</summary>
public sealed class SortingGroup : Drawable
{
    internal DrawQueue Members { get; } = new();
    protected internal override bool IsGround => true;
}
