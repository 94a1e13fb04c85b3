using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

/// <summary>Base of everything in the draw queue.</summary>
public abstract class Drawable : Component
{
    static readonly int DefaultLayer = SortingLayers.Find("Default");
    string sortingLayer = "Default";

    /// <summary>Compared first in the draw order; see <see cref="SortingLayers"/>.</summary>
    public string SortingLayer
    {
        get => sortingLayer;
        set
        {
            if (sortingLayer == value) return;
            (sortingLayer, LayerPlace) = (value, SortingLayers.Find(value));
        }
    }

    /// <summary>Compared next; higher is nearer to the viewer.</summary>
    public int Order { get; set; }

    /// <summary>Above 0 if it is drawn over the other one, which must be in the same group.</summary>
    public int CompareDepth(Drawable other)
    {
        if (LayerPlace != other.LayerPlace) return LayerPlace.CompareTo(other.LayerPlace);
        if (Order != other.Order) return Order.CompareTo(other.Order);
        var (own, its) = (Transform, other.Transform);
        return own.WorldZ != its.WorldZ ? its.WorldZ.CompareTo(own.WorldZ) : own.TreeOrder.CompareTo(its.TreeOrder);
    }

    public virtual void Draw(Painter painter) { }

    internal int LayerPlace { get; private set; } = DefaultLayer;
    internal DrawQueue? Queue { get; set; }
    internal Transform? QueuedAt { get; set; }
    /// <summary>The canvas that draws it, for graphics of the interface.</summary>
    internal Drawable? Ground { get; set; }

    /// <summary>Whether it is an entry of the queue, and not drawn by a parent.</summary>
    protected internal virtual bool IsItem => true;
    /// <summary>Whether it is a canvas, which draws the graphics below it.</summary>
    protected internal virtual bool IsGround => false;

    /// <summary>After the stage of the cameras it is drawn at one unit per pixel.</summary>
    internal virtual DrawStage Stage => Ground?.Stage ?? DrawStage.Cameras;

    private protected override void Switched()
    {
        if (this is SortingGroup) Object.DrawGroup = IsOn ? this : null;
        else if (IsGround) Object.DrawGround = IsOn ? this : null;
        DrawList.Changed(this);
    }
}
