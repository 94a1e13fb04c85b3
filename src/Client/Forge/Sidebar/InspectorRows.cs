/*
 * Fills the inspector's rows for the fields, plugs and optional pieces of a node. Show hands a row
 * its subject and sets texts, colors and visibility anew, so one row can serve different subjects
 * in turn. The plug and piece rows connect their button once, in OnCreated, and the handler uses
 * the subject stored by the latest Show. A click doesn't redraw the row: it raises a request on
 * the graph or changes the piece, and the row looks different only after another Show.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>Explains a field of a node. A text can be changed there too.</summary>
public sealed class InspectorFieldRow : Component
{
    const int MaxOptions = 6;

    [Required] public TextLabel nameText = null!, kindText = null!, desc = null!, example = null!;
    [Required] public ValueCell valueBox = null!;
    [Required] public LayoutElement valueSize = null!;

    public void Show(NodeComponent row, float width)
    {
        var layout = row.Layout;
        nameText.Text = layout.Label;
        kindText.Text = KindOf(layout);
        desc.Text = SfMarkup.ToRich(Describe(layout));
        desc.Object.IsActive = desc.Text != "";
        example.Text = layout.Example ?? "";
        example.Object.IsActive = example.Text != "";
        // Set before the early return, so that a row which showed a text earlier hides its box for
        // a number.
        valueBox.Object.IsActive = row is InputField { IsText: true };
        if (row is not InputField { IsText: true } text) return;
        // Measured with the same width and chip limit that ShowLong gets below; if they differed,
        // the height could be that of chips while letters are drawn.
        valueSize.MinHeight = valueSize.PreferredHeight = ValueCell.HeightOf(text, width, int.MaxValue);
        valueBox.ShowLong(text, width, int.MaxValue);
    }

    /// <summary>Names the kind of a field; empty for what is none.</summary>
    public static string KindOf(NodeLayout layout) => (layout.ComponentType, layout.ReturnType) switch
    {
        (NodeComponentType.InputButton, NodeReturnType.Boolean) => "Yes / No",
        (NodeComponentType.InputButton, _) when layout.Options.Length > 0 => "Choice",
        (NodeComponentType.InputButton, _) => "Text",
        (NodeComponentType.Dropdown, _) => "Choice",
        (NodeComponentType.InputField, NodeReturnType.String) => layout.IsList ? "List" : "Text",
        (NodeComponentType.InputField, NodeReturnType.Integer) => "Whole number",
        (NodeComponentType.InputField, NodeReturnType.Float) => "Number",
        (NodeComponentType.Helper, NodeReturnType.Float or NodeReturnType.Integer) => "Number or helper",
        _ => "",
    };

    static string Describe(NodeLayout layout)
    {
        string about = layout.Description ?? "";
        // The pattern takes in both kinds, and the test for options applies to both, so NamesAll
        // never gets an empty array, for which TrueForAll would be true.
        bool isChoice = layout.ComponentType is NodeComponentType.InputButton or NodeComponentType.Dropdown && layout.Options.Length > 0;
        if (!isChoice || NamesAll(about, layout.Options)) return about;
        string options = OptionsText(layout.Options);
        return about == "" ? options : $"{about}\n{options}";
    }

    static bool NamesAll(string about, string[] options) => about != "" && Array.TrueForAll(options, about.Contains);

    /// <summary>
    /// Six options are listed whole; of eight, the first six are followed by the ellipsis.
    /// </summary>
    static string OptionsText(string[] options) =>
        string.Join(" · ", options.Take(MaxOptions)) + (options.Length > MaxOptions ? " · …" : "");
}

/// <summary>Explains a plug of a node, and offers to put something there.</summary>
public sealed class InspectorPlugRow : Component
{
    const float AddWidth = 44, AddFullWidth = 112;

    [Required] public Image shape = null!;
    [Required] public TextLabel nameText = null!, takes = null!;
    [Required] public Button add = null!;
    [Required] public TextLabel addLabel = null!;
    [Required] public LayoutElement addSize = null!;

    Socket socket = null!;

    /// <summary>
    /// NodePalette hears this request and then lists only the nodes that fit the plug.
    /// </summary>
    protected override void OnCreated() => add.Clicked.Add(() => socket.Owner.Graph.FitRequested.Raise(socket));

    public void Show(Socket plug)
    {
        socket = plug;
        shape.Sprite = ConnectorView.SpriteFor(plug.Type);
        shape.Color = plug.HandleColor ?? ConnectorView.ColorFor(plug.Type);
        (nameText.Text, takes.Text) = (plug.Label, SocketFit.Describe(plug));
        // Null for a plug with room left, and then the button offers to add; otherwise the button
        // only names the linked node and can't be clicked.
        var linked = SocketFit.IsFull(plug) ? SocketFit.LinkedNode(plug) : null;
        add.Interactable = linked == null;
        // Hidden when no linked node is shown and TakesAny is false.
        add.Object.IsActive = linked != null || SocketFit.TakesAny(plug);
        addLabel.Text = linked?.Name ?? "Add";
        addSize.MinWidth = addSize.PreferredWidth = linked == null ? AddWidth : AddFullWidth;
    }
}

/// <summary>Offers an optional piece of a node, or to take it away.</summary>
public sealed class InspectorPieceRow : Component
{
    const float AddWidth = 28, RemoveWidth = 64;

    [Required] public Image fill = null!, border = null!;
    [Required] public TextLabel nameText = null!, sub = null!;
    [Required] public Button action = null!;
    [Required] public TextLabel actionLabel = null!;
    [Required] public LayoutElement actionSize = null!;

    Node node = null!;
    Piece piece = null!;

    protected override void OnCreated() => action.Clicked.Add(() =>
    {
        // Asks the piece at the time of the click, not what the row last showed, so a piece that
        // was plugged elsewhere in the meantime is unplugged here.
        if (piece.Plugged) node.Unplug(piece);
        else node.Plug(piece);
    });

    public void Show(Node node, Piece piece)
    {
        (this.node, this.piece) = (node, piece);
        var theme = SkillForgeTheme.Instance;
        bool isOn = piece.Plugged;
        nameText.Text = piece.Name;
        // A plugged piece lists the labels of its fields, as in Radius · Angle; an unplugged one
        // shows its description.
        sub.Text = isOn ? string.Join(" · ", piece.Fields.Select(static field => field.Label)) : SfMarkup.ToRich(piece.Description);
        sub.Color = isOn ? theme.textSecondary : theme.textMuted;
        sub.Object.IsActive = sub.Text != "";
        (fill.Enabled, border.Enabled) = (isOn, isOn);
        actionLabel.Text = isOn ? "Remove" : "+";
        (actionLabel.Font, actionLabel.Size) = isOn ? (theme.sansMedium, theme.sizeSmall) : (theme.sansSemiBold, theme.sizeEntry);
        actionLabel.Color = isOn ? theme.textSecondary : theme.pieceLabel;
        actionSize.MinWidth = actionSize.PreferredWidth = isOn ? RemoveWidth : AddWidth;
    }
}
