/*
 * Keeps a view in step with one node. Show ties the node to it and draws at once; from then on
 * OnLateUpdate copies position, selection, dimming and hint each time, but rebuilds size, header,
 * rows and pieces only when the node's Version has changed. Views of rows and pieces are hidden
 * and reused rather than destroyed, which lets another node move in cheaply. Pointer events go out
 * as signals of the node's graph, so a node must have been shown before they arrive.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>Shows a node, and takes the pointer for it. Another node can take its place.</summary>
[LooksOnly]
public sealed class TemplateNode : Component, IPointerClick, IPointerDown, IDrag, IDragEnd, IScroll
{
    const float DimAlpha = 0.35f;

    [Required] public TextLabel headerText = null!;
    [Required] public UiRect main_components = null!, pieces = null!;
    [Required] public Image borderImage = null!, stripe = null!, square = null!;
    [Required] public SceneObject glow = null!, hintDot = null!;
    [Required] public CanvasGroup group = null!;

    readonly List<RowView> views = [];
    readonly List<PieceView> pieceViews = [];
    Button? notch;
    /// <summary>
    /// The Version that was drawn last. Show sets it to -1, so that a new node is drawn even if its
    /// Version equals that of the one before.
    /// </summary>
    int shown;

    public Node? Node { get; private set; }

    public void Show(Node node)
    {
        (Node, shown) = (node, -1);
        OnLateUpdate();
    }

    protected override void OnLateUpdate()
    {
        // Once its node is dead, the view stays as it was last drawn.
        if (Node is not { IsAlive: true }) return;
        Transform.Position = new(Node.Position, 0);
        borderImage.Color = Node.IsSelected ? SkillForgeTheme.Instance.accent : SkillForgeTheme.Instance.border;
        glow.IsActive = Node.IsSelected;
        group.Alpha = Node.IsDimmed ? DimAlpha : 1;
        hintDot.IsActive = Node.HasHint;
        if (shown == Node.Version) return;
        shown = Node.Version;
        ((UiRect)Transform).SizeDelta = Node.Area.Size;
        headerText.Text = Node.Name;
        stripe.Color = square.Color = SkillForgeTheme.Family(Node.Kind.Family);
        ShowRows(Node);
    }

    void ShowRows(Node node)
    {
        // A copy, since Take removes from it each view that it hands out. What is left at the end
        // belongs to no row and is hidden.
        var spare = new List<RowView>(views);
        if (node.Input != null) Take("HeaderSocketInput", headerText.Transform, spare).Show(node.Input);
        if (node.Output != null) Take("HeaderSocketOutput", headerText.Transform, spare).Show(node.Output);
        foreach (var row in node.Rows)
        {
            // A hidden row takes no view, so one that it had before ends up among the spare ones.
            if (!row.IsVisible) continue;
            var view = Take(TemplateOf(row), main_components, spare);
            var rect = (UiRect)view.Transform;
            (rect.Place, rect.SizeDelta) = (new(0, -row.Top), new(0, row.Height));
            view.Show(row);
        }
        foreach (var view in spare) view.Object.IsActive = false;
        ShowPieces(node.Pieces);
    }

    void ShowPieces(IReadOnlyList<Piece> all)
    {
        var plugged = all.Where(static piece => piece.Plugged).ToList();
        while (pieceViews.Count < plugged.Count)
            pieceViews.Add(Library.Load<Template>("NodesB/Piece")!.Instantiate(pieces).Get<PieceView>()!);
        for (int i = 0; i < pieceViews.Count; i++)
        {
            pieceViews[i].Object.IsActive = i < plugged.Count;
            if (i < plugged.Count) pieceViews[i].Show(Node!, plugged[i], i == plugged.Count - 1);
        }
        // The notch can be clicked only while a piece is still unplugged. A node without any
        // pieces shows it if the theme says so, but dead to clicks; one with all its pieces
        // plugged hides it.
        bool isMore = plugged.Count < all.Count, hasNotch = isMore || all.Count == 0 && SkillForgeTheme.Instance.showPortNotch;
        if (hasNotch && notch == null)
        {
            notch = Library.Load<Template>("NodesB/PortNotch")!.Instantiate(Transform).Get<Button>()!;
            notch.Clicked.Add(OpenPieceMenu);
        }
        notch?.Object.IsActive = hasNotch;
        notch?.Interactable = isMore;
    }

    void OpenPieceMenu()
    {
        var node = Node!;
        node.Graph.Selection.Select(node, node.IsSelected);
        // The list is kept for the callback, so the chosen index still means the piece that stood
        // there when the menu opened.
        var free = node.Pieces.Where(static piece => !piece.Plugged).ToList();
        string[] names = [.. free.Select(static piece => piece.Name)];
        node.Graph.Editors?.BeginPick((UiRect)notch!.Transform, names, -1, index => node.Plug(free[index]));
    }

    /// <summary>
    /// The class of a row is asked before its Type, so a socket gets a socket template whatever its
    /// Type is.
    /// </summary>
    static string TemplateOf(NodeComponent row) => row switch
    {
        SocketOutput => "SocketOutput",
        SocketInput => "SocketInput_Mirrored",
        { Type: NodeComponentType.Dropdown } => "PickRow",
        _ => "ValueRow",
    };

    /// <summary>
    /// Prefers a spare view of the same template and makes one only if there is none. A reused view
    /// keeps its parent, which works because each template name is used with one parent only: the
    /// header sockets under the header text, the others under main_components.
    /// </summary>
    RowView Take(string template, Transform parent, List<RowView> spare)
    {
        var view = spare.Find(it => it.TemplateName == template);
        if (view != null)
        {
            spare.Remove(view);
            view.Object.IsActive = true;
            return view;
        }
        view = Library.Load<Template>("ComponentsB/" + template)!.Instantiate(parent).Get<RowView>()!;
        view.TemplateName = template;
        views.Add(view);
        return view;
    }

    public void OnPointerClick(PointerEvent e) => Node!.Graph.Signals.OnNodePointerClickEvent.Raise((Node, e));
    public void OnPointerDown(PointerEvent e) => Node!.Graph.Signals.OnNodePointerDownEvent.Raise((Node, e));
    public void OnDrag(PointerEvent e) => Node!.Graph.Signals.OnNodePointerDragEvent.Raise((Node, e));
    /// <summary>
    /// Scrolling goes to the graph as a whole, so the signal carries no node.
    /// </summary>
    public void OnScroll(PointerEvent e) => Node!.Graph.Signals.OnGraphPointerScrollEvent.Raise(e);
    public void OnDragEnd(PointerEvent e) => Node!.Graph.Signals.OnNodePointerReleaseEvent.Raise((Node, e));
}
