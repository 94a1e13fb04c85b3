using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

/// <summary>One item of the draw queue.</summary>
public abstract class Drawable : Component
{
    static readonly int DefaultLayer = SortingLayers.Find("Default");
    string sortingLayer = "Default";

    /// <summary>What counts first in the draw order; see <see cref="SortingLayers"/>.</summary>
    public string SortingLayer
    {
        get => sortingLayer;
        set
        {
            if (sortingLayer == value) return;
            (sortingLayer, LayerPlace) = (value, SortingLayers.Find(value));
        }
    }

    /// <summary>What counts next; higher is nearer to the viewer.</summary>
    public int Order { get; set; }

    public virtual void Draw(Painter painter) { }

    internal int LayerPlace { get; private set; } = DefaultLayer;
    internal bool IsListed { get; set; }
    internal DrawQueue? Queue { get; set; }
    internal Transform? QueuedAt { get; set; }
    /// <summary>The ground of the interface that it stands on, if any.</summary>
    internal Drawable? Ground { get; set; }

    /// <summary>Whether it stands in the queue by itself and is not drawn by something above it.</summary>
    protected internal virtual bool IsItem => true;
    /// <summary>Whether it holds graphics that are on layers of their own.</summary>
    protected internal virtual bool IsGround => false;
    /// <summary>Whether it is drawn after all cameras, one unit a pixel.</summary>
    protected internal virtual bool IsOverlay => false;

    internal virtual bool IsOverAll => IsOverlay || Ground is { IsOverlay: true };

    private protected override void Switched()
    {
        if (this is SortingGroup) Object.DrawGroup = IsOn ? this : null;
        else if (IsGround) Object.DrawGround = IsOn ? this : null;
        DrawList.Changed(this);
    }
}
