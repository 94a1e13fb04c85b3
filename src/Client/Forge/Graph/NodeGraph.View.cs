using System.Numerics;
using Everglow.Engine.Input;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Forge;

// What staff see of the graph, and how large.
public sealed partial class NodeGraph
{
    const float MinZoom = 0.3f, MaxZoom = 2, FrameMargin = 80, FitMargin = 48, RevealMargin = 16;

    /// <summary>Holds everything that moves with the graph. Its scale is the zoom.</summary>
    public UiRect canvas = null!;
    /// <summary>How much a notch of the wheel zooms.</summary>
    public float scrollZoomSpeed = 0.1f;

    UiRect Viewport => (UiRect)Transform;

    public float Zoom
    {
        get => canvas.Scale.X;
        private set
        {
            value = Math.Clamp(value, MinZoom, MaxZoom);
            canvas.Scale = new(value, value, 1);
        }
    }

    /// <summary>The visible part, in the same space as the positions of nodes.</summary>
    public Rect Seen
    {
        get
        {
            var area = Viewport.Area;
            return new((area.X - canvas.Place.X) / Zoom, (area.Y - canvas.Place.Y) / Zoom, area.Width / Zoom, area.Height / Zoom);
        }
    }

    /// <summary>The point of the graph at a point of the screen.</summary>
    public Vector2 PointAt(Vector2 screen)
    {
        canvas.ScreenToLocal(screen, out var point);
        return point;
    }

    /// <summary>Whether dragging moves the view instead of nodes.</summary>
    public static bool PanKeyHeld => InputManager.KeyHeld(Key.Space) && !InputManager.IsTextInputFocused;

    public void PanBy(PointerEvent e) => canvas.Place += (PointAt(e.Position) - PointAt(e.Position - e.Delta)) * Zoom;

    /// <summary>Zooms as far as possible, and keeps a point of the screen where it is.</summary>
    public void ZoomAt(float zoom, Vector2 screen)
    {
        var still = PointAt(screen);
        float before = Zoom;
        Zoom = zoom;
        canvas.Place += still * (before - Zoom);
    }

    /// <summary>Zooms by a part of the full size, and keeps the middle of the view.</summary>
    [Bindable]
    public void StepZoom(float by)
    {
        var middle = Seen.Center;
        Zoom = MathF.Round((Zoom + by) * 100) / 100;
        ShowPoint(middle);
    }

    /// <summary>Brings a point into the middle of the view.</summary>
    public void ShowPoint(Vector2 point) => canvas.Place = Viewport.Area.Center - point * Zoom;

    /// <summary>Moves the view just as far as it takes to see a node whole.</summary>
    /// <param name="box">What must be seen if the node is larger than the view.</param>
    public void Reveal(Node node, UiRect box)
    {
        var (seen, area, rim) = (Seen, node.Area, new Vector2(RevealMargin));
        if (area.Width + 2 * rim.X > seen.Width || area.Height + 2 * rim.Y > seen.Height)
        {
            if (!box.IsBelow(canvas)) return;      // it stands in the column beside the graph
            area = Rect.FromCorners(canvas.ToLocal(box.ToWorld(box.Area.Min)), canvas.ToLocal(box.ToWorld(box.Area.Max)));
        }
        var way = Vector2.Max(area.Max + rim - seen.Max, default) + Vector2.Min(area.Min - rim - seen.Min, default);
        canvas.Place -= way * Zoom;
    }

    public void FrameNode(Node node)
    {
        if (node.IsAlive) ShowPoint(node.Area.Center);
    }

    /// <summary>Shows the graph so large that it can be read: all of it if there is room, else where its first header is.</summary>
    public void FrameContent()
    {
        Zoom = SfScaledRoot.ReadableZoom(Object);
        if (nodes.Count == 0) return;
        var (content, view) = (ContentBounds(), Seen.Size);
        if (content.Width <= view.X && content.Height <= view.Y)
        {
            ShowPoint(content.Center);
            return;
        }
        Node? first = null;
        foreach (var node in nodes)
        {
            if (!node.isHeader) continue;
            float higher = first == null ? float.MaxValue : node.Position.Y - first.Position.Y;
            if (higher > 1 || higher >= -1 && node.Position.X < first!.Position.X) first = node;
        }
        var corner = first?.Position ?? new(content.X, content.Max.Y);
        ShowPoint(corner + (view / 2 - new Vector2(FrameMargin)) * new Vector2(1, -1));
    }

    /// <summary>Shows the whole graph, as far as possible.</summary>
    [Bindable]
    public void FitToScreen()
    {
        if (nodes.Count == 0) return;
        var content = ContentBounds();
        var room = Viewport.Size - new Vector2(2 * FitMargin);
        Zoom = Math.Min(1, Math.Min(room.X / content.Width, room.Y / content.Height));
        ShowPoint(content.Center);
    }

    Rect ContentBounds() => BoundsOf(nodes);

    static Rect BoundsOf(IReadOnlyList<Node> some)
    {
        var bounds = some[0].Area;
        foreach (var node in some) bounds = bounds.Including(node.Area);
        return bounds;
    }

    /// <summary>Adds a node in the middle of the view, or at the next free place below it.</summary>
    public Node CreateInView(NodeKind kind) => BringIntoView(Create(kind, FreePlace(kind, Seen.Center)));

    Node BringIntoView(Node node)
    {
        if (node.Area.Within(Seen) != node.Area) FrameNode(node);
        return node;
    }

    /// <summary>Pastes nodes beside those that they were copied from or, if that is out of sight, into the view.</summary>
    public void PasteInView()
    {
        if (ClipboardCount == 0) return;
        PasteClipboard();
        var some = Selection.Things;
        if (some.Count == 0 || IsAnySeen()) return;
        var (area, seen) = (BoundsOf(some), Seen);
        var rim = Vector2.Max((seen.Size - area.Size) / 2, new(FrameMargin));
        var corner = new Vector2(area.X, area.Max.Y);
        var way = FreePlace(area.Size, new(seen.X + rim.X, seen.Max.Y - rim.Y), some) - corner;
        foreach (var node in some) node.Position += way;
        NotifyEdited();
        if (!IsAnySeen()) FrameNode(some[0]);

        bool IsAnySeen() => some.Any(node => Seen.Contains(node.Area.Center));
    }
}
