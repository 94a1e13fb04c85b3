using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>A small map of a dungeon that shows the cells the player has visited, and which exits are open.</summary>
[ForArchives]
public sealed class MapMinimap : Component
{
    public enum Placement { TopLeft, TopCenter, TopRight, MiddleLeft, Center, MiddleRight, BottomLeft, BottomCenter, BottomRight }

    /// <summary>The place of a cell whose name does not tell it.</summary>
    [ForArchives]
    public sealed class CellPosition
    {
        public string Cell = "";
        public int Column, Row;
    }

    /// <summary>What may open above the map in its corner; the map goes below it.</summary>
    [field: PerVisit] public static UiRect? Neighbour { get; set; }

    readonly record struct Point(int Column, int Row);

    /// <summary>The dungeon; found if the template does not set it.</summary>
    public MapMatrixWiring? Wiring;
    /// <summary>Where it is drawn; without one it has a canvas of its own.</summary>
    public Canvas? TargetCanvas;
    public int SortingOrder = 500;
    public bool Visible = true;
    /// <summary>Sizes in units of the board, of which each has <see cref="PixelScale"/> pixels on a screen with 720 lines.</summary>
    public int CellSize = 5, CellGap = 5, LineThickness = 3, InnerPadding = 10, ScreenMargin = 20, ButtonSize = 30, HiddenBarHeight = 25;
    public float PixelScale = 3;
    /// <summary>A further distance from the upper edge, for what stands there; a phone shows it larger.</summary>
    public int TopMargin, TopMarginOnPhone;
    public Placement ScreenPlacement = Placement.TopCenter;
    public Color BackgroundColor = Color.Black.WithAlpha(0.5f);
    public Color CurrentCellColor = Color.Parse("#FFEB04"), VisitedCellColor = Color.Parse("#0000FF"),
        OpenLinkColor = Color.Parse("#FFC26B"), ClosedLinkColor = Color.Parse("#FF0000");
    public Sprite? HideIcon, ShowIcon;
    /// <summary>The board and the cells, where a map has more than plain boxes for them.</summary>
    public Sprite? BoardPicture, CellPicture;
    public Color ButtonColor = Color.White, HiddenLabelColor = Color.White;
    public string HiddenLabel = "Minimap hidden";
    public float HiddenLabelFontSize = 10;
    public Font? HiddenLabelFont;
    public List<CellPosition> ManualPositions =
    [
        new() { Cell = "Enter", Column = -1, Row = 2 }, new() { Cell = "Start", Row = 2 }, new() { Cell = "End", Column = 4, Row = 2 }
    ];

    const float NeighbourGap = 4;

    readonly List<string> visited = [];
    readonly Dictionary<string, Point> coordinates = [];
    Canvas? canvas;
    UiRect? board, content;
    Image? background;
    SceneObject? hideButton, showButton;
    string? currentCell;
    Point origin;
    float above;
    bool linksDirty;

    int Pitch => CellSize + CellGap;

    protected override void OnEnabled()
    {
        Hear(CellExitGate.Changed, () => linksDirty = true);
        if (visited.Count > 0) Rebuild();
    }

    protected override void OnStart() => Rebuild();

    protected override void OnDisabled()
    {
        if (canvas != TargetCanvas) canvas?.Object.Destroy();
        board.OrNull()?.Object.Destroy();
        (canvas, board, content) = (null, null, null);
    }

    public void Rebuild()
    {
        if (board.IsAlive()) return;
        if ((Wiring = Wiring.OrNull() ?? Object.Get<MapMatrixWiring>() ?? Scenes.First<MapMatrixWiring>()) is not { } wiring) return;
        wiring.RebuildCache();
        coordinates.Clear();
        foreach (var cell in wiring.Cells)
            if (PlaceOf(cell.Name) is { } at) coordinates[cell.Name] = at;
        if (coordinates.Count == 0) return;
        origin = new(coordinates.Values.Min(static at => at.Column), coordinates.Values.Min(static at => at.Row));
        Build();
        Refresh();
    }

    /// <summary>"R2-3" is in column 2 and row 3.</summary>
    Point? PlaceOf(string cell)
    {
        if (cell.StartsWith('R') || cell.StartsWith('r'))
            if (cell[1..].Split('-') is [var column, var row] && int.TryParse(column, NumberStyles.None, null, out int x)
                && int.TryParse(row, NumberStyles.None, null, out int y))
                return new(x, y);
        return ManualPositions.Find(it => it.Cell.Equals(cell, StringComparison.OrdinalIgnoreCase)) is { } own
            ? new(own.Column, own.Row) : null;
    }

    void Build()
    {
        canvas = TargetCanvas.OrNull() ?? MakeCanvas();
        board = Add("Minimap", canvas.Rect, AnchorFor(ScreenPlacement), new(0, 1));
        background = board.Object.Add<Image>();
        (background.Sprite, background.Mode) = (BoardPicture, ImageMode.Sliced);
        (background.Color, background.HitTarget) = (BackgroundColor, false);
        content = Add("Cells", board, new(0, 1), new(0, 1));
        (hideButton, showButton) = (AddButton("Hide Minimap", HideIcon), AddButton("Show Minimap", ShowIcon));
    }

    Canvas MakeCanvas()
    {
        var ground = new SceneObject("Minimap Canvas", Transform) { Layer = Layers.Find("UI") };
        ground.Add<UiRect>();
        ground.Add<CanvasScaler>().Reference = new Vector2(1280, 720) / PixelScale;
        var made = ground.Add<Canvas>();
        (made.SortingLayer, made.Order) = ("UI", SortingOrder);
        return made;
    }

    static UiRect Add(string name, UiRect parent, Vector2 anchor, Vector2 pivot)
    {
        var rect = new SceneObject(name, parent).Add<UiRect>();
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (anchor, anchor, pivot);
        return rect;
    }

    SceneObject AddButton(string name, Sprite? icon)
    {
        var rect = Add(name, board!, Vector2.One, new(0, 1));
        rect.SizeDelta = new(ButtonSize);
        var picture = rect.Object.Add<Image>();
        (picture.Sprite, picture.Color, picture.KeepAspect) = (icon, ButtonColor, true);
        rect.Object.Add<Button>().Clicked.Add(Toggle);
        return rect.Object;
    }

    public void Toggle()
    {
        Visible = !Visible;
        Refresh();
    }

    /// <summary>The free distance from the upper edge.</summary>
    float Above
    {
        get
        {
            float own = ScreenMargin + (PhonePlace.IsPhone ? TopMarginOnPhone : TopMargin);
            if (Neighbour is not { Object.IsActiveInScene: true, RootCanvas: { } screen } list) return own;
            Span<Vector3> edges = stackalloc Vector3[4], all = stackalloc Vector3[4];
            list.Corners(edges);
            screen.Rect.Corners(all);
            return MathF.Max(own, (all[1].Y - edges[0].Y) / (all[1].Y - all[0].Y) * canvas!.Rect.Size.Y + NeighbourGap);
        }
    }

    static Vector2 AnchorFor(Placement placement) => new((int)placement % 3 / 2f, 1 - (int)placement / 3 / 2f);

    Vector2 BoardSize()
    {
        int columns = coordinates.Values.Max(static at => at.Column) - origin.Column,
            rows = coordinates.Values.Max(static at => at.Row) - origin.Row;
        return new Vector2(columns, rows) * Pitch + new Vector2(CellSize + 2 * InnerPadding);
    }

    /// <summary>Where the board's upper left corner is, so that board and button together keep the margin.</summary>
    Vector2 PlacementOffset(Vector2 anchor, Vector2 widget) => new(
        anchor.X < 0.25f ? ScreenMargin : anchor.X > 0.75f ? -widget.X - ScreenMargin : -widget.X / 2,
        anchor.Y > 0.75f ? -above : anchor.Y < 0.25f ? widget.Y + ScreenMargin : widget.Y / 2);

    Vector2 CentreOf(string cell)
    {
        var at = coordinates[cell];
        var away = new Vector2(at.Column - origin.Column, at.Row - origin.Row) * Pitch + new Vector2(CellSize / 2f + InnerPadding);
        return away with { Y = -away.Y };
    }

    /// <summary>Draws everything anew.</summary>
    public void Refresh()
    {
        if (!board.IsAlive() || content == null || Wiring == null) return;
        content.ClearChildren();
        var size = BoardSize();
        if (!Visible) size.Y = HiddenBarHeight;
        board.SizeDelta = size;
        above = Above;
        board.Place = PlacementOffset(AnchorFor(ScreenPlacement), new(size.X + ButtonSize, MathF.Max(size.Y, ButtonSize)));
        background!.Color = BackgroundColor;
        (hideButton!.IsActive, showButton!.IsActive) = (Visible, !Visible);
        if (!Visible)
        {
            DrawHiddenLabel(size);
            return;
        }
        IReadOnlyCollection<string> inPlay = Wiring.LastCellsInPlay is { Count: > 0 } last ? last
            : [.. Wiring.Cells.Select(static cell => cell.Name)];
        foreach (var (from, to, open) in Links(inPlay))
        {
            var (a, b) = (CentreOf(from), CentreOf(to));
            var way = Vector2.Abs(b - a);
            Box("Link", (a + b) / 2, way.X >= way.Y ? new(way.X, LineThickness) : new(LineThickness, way.Y),
                open ? OpenLinkColor : ClosedLinkColor);
        }
        foreach (string cell in visited)
            if (inPlay.Contains(cell) && coordinates.ContainsKey(cell))
                Box(cell, CentreOf(cell), new(CellSize), cell == currentCell ? CurrentCellColor : VisitedCellColor, CellPicture);
    }

    /// <summary>The exits of visited cells; the two directions between two cells are one link, which is open if one of them is.</summary>
    List<(string From, string To, bool Open)> Links(IReadOnlyCollection<string> inPlay)
    {
        var links = new List<(string From, string To, bool Open)>();
        foreach (var way in Wiring!.Connections)
        {
            if (way.ToCell == "" || !way.Pad.IsAlive() || !visited.Contains(way.FromCell) || !inPlay.Contains(way.FromCell)
                || !inPlay.Contains(way.ToCell) || !AreNeighbours(way.FromCell, way.ToCell))
                continue;
            bool open = way.Pad.Object.IsActive;
            if (!open && !CellExitGate.Holds(way.Pad.Object)) continue;
            int known = links.FindIndex(it => CellGraph.PairKey(it.From, it.To) == CellGraph.PairKey(way.FromCell, way.ToCell));
            if (known < 0) links.Add((way.FromCell, way.ToCell, open));
            else links[known] = links[known] with { Open = links[known].Open || open };
        }
        return links;
    }

    bool AreNeighbours(string a, string b) => coordinates.TryGetValue(a, out var from) && coordinates.TryGetValue(b, out var to)
        && Math.Abs(from.Column - to.Column) + Math.Abs(from.Row - to.Row) == 1;

    void Box(string name, Vector2 at, Vector2 size, Color color, Sprite? sprite = null)
    {
        var rect = Add(name, content!, new(0, 1), new(0.5f));
        (rect.Place, rect.SizeDelta) = (at, size);
        var picture = rect.Object.Add<Image>();
        (picture.Sprite, picture.Color, picture.HitTarget) = (sprite, color, false);
    }

    void DrawHiddenLabel(Vector2 size)
    {
        var rect = Add("Hidden Label", content!, new(0, 1), new(0, 1));
        rect.SizeDelta = size;
        var label = rect.Object.Add<TextLabel>();
        (label.Text, label.Color, label.Align, label.AutoSize) = (HiddenLabel, HiddenLabelColor, Align.Center, new(1, HiddenLabelFontSize));
        if (HiddenLabelFont != null) label.Font = HiddenLabelFont;
    }

    /// <summary>The cell that the player is in.</summary>
    string? ActiveCellName => Wiring!.Cells.Find(static entry => entry.Cell.Object.IsActiveInScene)?.Name;

    protected override void OnLateUpdate()
    {
        if (!board.IsAlive() || Wiring == null) return;
        board.Object.IsActive = !Game.IsTalking && !GameHold.Has(Held.Hud);
        if (ActiveCellName is { } cell && cell != currentCell)
        {
            currentCell = cell;
            if (!visited.Contains(cell)) visited.Add(cell);
            linksDirty = true;
        }
        if (!linksDirty && Above == above) return;
        linksDirty = false;
        Refresh();
    }
}
