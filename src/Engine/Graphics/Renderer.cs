using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

public enum MaskMode { None, Inside, Outside }

/// <summary>Something drawn in the world.</summary>
public abstract class Renderer : Drawable
{
    public Color Color { get; set; } = Color.White;
    public Material? Material { get; set; }
    /// <summary>Makes a copy of the material for this renderer alone.</summary>
    public Material OwnMaterial() => Material ??= new();
    public void Override(string name, float value) { }
    public MaskMode Mask { get; set; }
    public virtual Rect Bounds => default;
    /// <summary>Raised when it comes into view.</summary>
    public Signal Shown { get; } = new();
}
