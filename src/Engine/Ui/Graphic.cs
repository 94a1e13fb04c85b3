using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>Something drawn in a rectangle of the interface.</summary>
public abstract class Graphic : Component
{
    public Color Color { get; set; } = Color.White;
    /// <summary>Written by controls; multiplies with the colour.</summary>
    public Color Tint { get; set; } = Color.White;
    public Material? Material { get; set; }
    public bool HitTarget { get; set; } = true;
    public UiRect Rect => (UiRect)Transform;
    public Canvas? Canvas => Object.GetAbove<Canvas>(true);

    /// <summary>What the layout may ask of it: the size it would like, -1 for none.</summary>
    public virtual float PreferredWidth => -1;
    public virtual float PreferredHeight => -1;
    public virtual float MinWidth => 0;
    public virtual float MinHeight => 0;

    /// <summary>Draws it in its rectangle's own space, with the groups' alpha in the tint.</summary>
    protected internal virtual void Draw(Painter painter, Color tint) { }
}
