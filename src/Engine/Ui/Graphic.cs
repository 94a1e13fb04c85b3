using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>Base of everything that is drawn in a rectangle of the interface.</summary>
public abstract class Graphic : Component, IRectChanged
{
    UiRect? rect;

    public Color Color { get; set => Show(ref field, value); } = Color.White;
    /// <summary>Set by controls; multiplied with the colour.</summary>
    [Resources.CodeOnly] public Color Tint { get; set => Show(ref field, value); } = Color.White;
    public Material? Material { get; set => Show(ref field, value); }
    /// <summary>Whether it blocks the pointer and receives clicks.</summary>
    public bool HitTarget { get; set; } = true;
    public UiRect Rect => rect ??= Object.Transform as UiRect ?? (UiRect)Object.Add(typeof(UiRect));
    public Canvas? Canvas => Rect.RootCanvas;

    /// <summary>Its preferred size, -1 for none.</summary>
    public virtual float PreferredWidth => -1;
    public virtual float PreferredHeight => -1;
    public virtual float MinWidth => 0;
    public virtual float MinHeight => 0;

    /// <summary>Whether it looks the same until one of its properties changes.</summary>
    internal virtual bool IsStill => false;

    /// <summary>Draws it in local coordinates; the tint includes the alpha of all groups.</summary>
    protected internal virtual void Draw(Painter painter, Color tint) { }

    /// <summary>Whether the pointer hits it at a point of its rectangle.</summary>
    protected internal virtual bool Covers(System.Numerics.Vector2 local) => true;

    void IRectChanged.OnRectChanged() => SizeChanged();
    protected virtual void SizeChanged() { }

    private protected override void Switched()
    {
        var rect = Rect;
        if (IsOn)
        {
            int at = rect.Graphics.Count;
            while (at > 0 && rect.Graphics[at - 1].BirthNumber > BirthNumber) at--;
            rect.Graphics.Insert(at, this);
            Ui.Canvas.Welcome(this);
        }
        else rect.Graphics.Remove(this);
        Layout.Mark(rect);
    }
}
