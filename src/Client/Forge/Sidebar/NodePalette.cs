using Everglow.Engine.Input;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Input;
using Everglow.Skills;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

/// <summary>The column beside a graph: all nodes that can be added, or what the selected one is about.</summary>
public sealed class NodePalette : Component
{
    const float ListTop = 60, ListTopWithChip = 96, TipGap = 8;

    static readonly (NodeType Type, string Name)[] categories =
    [
        (NodeType.Header, "Headers"), (NodeType.Node, "Nodes"), (NodeType.Helper, "Helpers"),
        (NodeType.Conditional, "Conditionals"), (NodeType.Activator, "Activators"),
    ];

    [Required] public NodeGraph graph = null!;
    [Required] public SkillForgeInspector inspector = null!;
    [Required] public TextInput search = null!;
    [Required] public ScrollView list = null!;
    [Required] public PaletteCategory category = null!;
    /// <summary>Says which plug the nodes must fit.</summary>
    [Required] public SceneObject fitChip = null!;
    [Required] public TextLabel fitChipText = null!;
    [Required] public Button fitChipClear = null!;
    [Required] public UiRect tip = null!;
    [Required] public TextLabel tipTitle = null!, tipText = null!;

    readonly List<PaletteCategory> shown = [];
    Dictionary<string, JObject?>? palettes;
    PaletteCategory? open;
    Socket? fit;

    protected override void OnCreated()
    {
        search.Changed.Add(_ => Filter());
        search.Submitted.Add(AddNamed);
        fitChipClear.Clicked.Add(() => Fit(null));
        graph.FitRequested.Add(Fit);
        graph.Selection.Changed.Add(_ => Fit(null));
    }

    protected override void OnEnabled()
    {
        if (palettes != CharacterClass.SkillNodes) Build();
        (open, search.Text) = (null, "");
        Fit(null);
    }

    protected override void OnUpdate()
    {
        if (fit != null && !InputManager.IsTextInputFocused && InputManager.KeyPressedThisFrame(Key.Escape)) Fit(null);
    }

    protected override void OnLateUpdate()
    {
        if (fit is { Owner.IsAlive: false }) Fit(null);
    }

    void Build()
    {
        palettes = CharacterClass.SkillNodes;
        foreach (var old in shown) old.Object.Destroy();
        shown.Clear();
        foreach (var (type, name) in categories)
        {
            var it = category.Object.Clone(category.Transform.Parent).Get<PaletteCategory>()!;
            it.Fill(name, NodeKind.All(type));
            it.button.Clicked.Add(() =>
            {
                open = open == it ? null : it;
                Filter();
            });
            shown.Add(it);
        }
    }

    /// <summary>Offers only what fits a plug, or everything.</summary>
    void Fit(Socket? socket)
    {
        fit = socket;
        if (fit != null)
        {
            fitChipText.Text = $"Fits {fit.Owner.Name} · {fit.Label}";
            search.Text = "";
            list.Position = new(0, 1);
        }
        bool isPalette = fit != null || graph.Selection.Main == null;
        inspector.Show(isPalette ? null : graph.Selection.Main);
        (search.Object.IsActive, list.Object.IsActive, fitChip.IsActive) = (isPalette, isPalette, fit != null);
        if (!isPalette) list.VerticalBar?.Object.IsActive = false;      // the list shows it again itself
        var room = (UiRect)list.Transform;
        room.OffsetMax = room.OffsetMax with { Y = fit == null ? -ListTop : -ListTopWithChip };
        Filter();
        if (fit != null) search.Activate();
    }

    void Filter()
    {
        HideTip();                                 // its node may be gone from under the pointer
        string[] words = search.Text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        bool isFiltered = words.Length > 0 || fit != null;
        foreach (var it in shown)
            it.Show(kind => Array.TrueForAll(words, word => kind.Name.Contains(word, StringComparison.OrdinalIgnoreCase)) &&
                (fit == null || SocketFit.Fits(fit, kind)), isFiltered || it == open);
    }

    /// <summary>Adds the node whose name was typed, or the first one that it leaves.</summary>
    void AddNamed(string name)
    {
        name = name.Replace(" ", "");
        var found = shown.SelectMany(static it => it.Passed).ToList();
        var kind = found.Find(kind => kind.Name.StartsWith(name, StringComparison.OrdinalIgnoreCase)) ?? found.FirstOrDefault();
        if (name != "" && kind != null) Add(kind);
    }

    public void Add(NodeKind kind)
    {
        var socket = fit;
        if (socket != null) search.Text = "";      // it was typed for this plug alone
        Fit(null);
        if (socket == null || graph.SpawnFitted(kind, socket) == null) graph.CreateInView(kind);
    }

    public void ShowTip(NodeKind kind)
    {
        string? about = kind.About.Description;
        if (string.IsNullOrEmpty(about))
            about = string.Join('\n', kind.Rows.Select(static row => row.Description).Where(static text => !string.IsNullOrEmpty(text)));
        tipTitle.Text = kind.Title;
        tipText.Text = SfMarkup.ToRich(about == "" ? $"Add a {kind.Title} node" : about);
        tip.Object.IsActive = true;
        Layout.Now(tip);

        // Beside the pointer, and whole on the screen.
        var (room, zoom) = ((UiRect)tip.Parent!, Transform.Scale.X);
        room.ScreenToLocal(InputManager.MousePosition, out var at);
        float height = tip.Size.Y * zoom, top = at.Y - room.Area.Max.Y + height / 2;
        tip.Scale = Transform.Scale;
        tip.Place = new(((UiRect)Transform).Size.X * zoom + TipGap, MathF.Max(MathF.Min(top, -TipGap), height + TipGap - room.Size.Y));
    }

    public void HideTip() => tip.Object.IsActive = false;
}
