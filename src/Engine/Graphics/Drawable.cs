using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

/// <summary>One item of the draw queue.</summary>
public abstract class Drawable : Component
{
    public string SortingLayer { get; set; } = "Default";
    public int Order { get; set; }
    public virtual void Draw(Painter painter) { }
}
