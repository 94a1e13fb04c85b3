using Everglow.Engine.Graphics;

namespace Everglow.Engine.Ui;

public enum CanvasMode { Camera, Overlay, World }

/// <summary>The ground that the interface is drawn on: one item of the draw queue.</summary>
public sealed class Canvas : Drawable
{
    public CanvasMode Mode { get; set; }
    public Camera? Camera { get; set; }
    public float Distance { get; set; } = 1;
    /// <summary>Pixels for each unit.</summary>
    public float Scale => 1;
    public bool OwnOrder { get; set; }
    public bool TakesPointer { get; set; } = true;
    public Canvas Root => this;
}
