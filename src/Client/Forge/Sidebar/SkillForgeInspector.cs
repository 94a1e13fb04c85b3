using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Skills;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

/// <summary>Explains the selected node: what it does, its fields, its plugs and its optional pieces.</summary>
public sealed class SkillForgeInspector : Component
{
    /// <summary>Left and right of everything.</summary>
    const float Margin = 18;

    public NodeGraph graph = null!;
    public SkillHintsView hints = null!;
    [Required] public Button back = null!;
    [Required] public Image familySquare = null!;
    [Required] public TextLabel familyName = null!, title = null!, description = null!;
    [Required] public ScrollView scroll = null!;
    /// <summary>The sections, which are hidden while they are empty.</summary>
    [Required] public SceneObject hintsSection = null!, guidesSection = null!;
    [Required] public SceneObject fieldsSection = null!, plugsSection = null!, piecesSection = null!;
    [Required] public HintCard hintTemplate = null!;
    [Required] public GuideCard guideTemplate = null!;
    [Required] public InspectorFieldRow fieldRowTemplate = null!;
    [Required] public InspectorPlugRow plugRowTemplate = null!;
    [Required] public InspectorPieceRow pieceRowTemplate = null!;

    RowPool<HintCard> hintCards = null!;
    RowPool<GuideCard> guideCards = null!;
    RowPool<InspectorFieldRow> fieldRows = null!;
    RowPool<InspectorPlugRow> plugRows = null!;
    RowPool<InspectorPieceRow> pieceRows = null!;
    int shown;

    [CodeOnly] public Node? Current { get; private set; }

    protected override void OnCreated()
    {
        (hintCards, guideCards) = (new(hintTemplate), new(guideTemplate));
        (fieldRows, plugRows, pieceRows) = (new(fieldRowTemplate), new(plugRowTemplate), new(pieceRowTemplate));
        back.Clicked.Add(graph.Selection.Clear);
    }

    protected override void OnEnabled() => Hear(hints.Changed, ShowHints);

    public void Show(Node? node)
    {
        Object.IsActive = node != null;
        if (Current == node) return;
        Current = node;
        if (node == null) return;
        familySquare.Color = SkillForgeTheme.Family(node.Kind.Family);
        (familyName.Text, title.Text) = (node.Kind.Family, node.Name);
        description.Text = SfMarkup.ToRich(node.Kind.About.Description);
        description.Object.IsActive = description.Text != "";
        ShowHints();
        ShowGuides(node.Kind.About.Guide ?? "");
        ShowRows(node);
        scroll.Position = new(0, 1);
    }

    protected override void OnLateUpdate()
    {
        if (Current is { } node && node.Version != shown) ShowRows(node);
    }

    void ShowHints()
    {
        if (Current == null) return;
        var found = hints.HintsFor(Current.ID).ToList();
        hintsSection.IsActive = found.Count > 0;
        hintCards.Show(found, (card, hint) => card.Show(hints, hint));
    }

    void ShowGuides(string ids)
    {
        var found = InputField.Split(ids).Where(static id => CharacterClass.SkillGuides?[id] is JObject).ToList();
        guidesSection.IsActive = found.Count > 0;
        guideCards.Show(found, static (card, id) => card.Show(id, CharacterClass.SkillGuides![id]!));
    }

    void ShowRows(Node node)
    {
        shown = node.Version;
        BuildFields(node);
        BuildPlugs(node);
        BuildPieces(node);
    }

    void BuildFields(Node node)
    {
        var fields = node.Rows.Where(static row => row.IsVisible && InspectorFieldRow.KindOf(row.Layout) != "").ToList();
        fieldsSection.IsActive = fields.Count > 0;
        float width = scroll.Content!.Size.X - 2 * Margin;
        fieldRows.Show(fields, (view, row) => view.Show(row, width));
    }

    void BuildPlugs(Node node)
    {
        // What comes next stands first, for that is how a skill is built.
        var plugs = node.Rows.OfType<Socket>().ToList();
        if (node.Type is NodeType.Node or NodeType.Header && node.Output != null) plugs.Insert(0, node.Output);
        plugsSection.IsActive = plugs.Count > 0;
        plugRows.Show(plugs, static (view, plug) => view.Show(plug));
    }

    void BuildPieces(Node node)
    {
        piecesSection.IsActive = node.Pieces.Count > 0;
        pieceRows.Show([.. node.Pieces.OrderByDescending(static piece => piece.Plugged)], (view, piece) => view.Show(node, piece));
    }
}
