/*
 * Runs the column beside the graph, which shows either a searchable list of node kinds or the
 * inspector of the selected node. The page depends on the graph's selection and on the plug in
 * fit: SetFit and ClearFit change the plug and go through ShowSidebarPage, which ends in
 * ApplySearchFilter, where each SidebarCategory tests its entries. Typing only sets searchDue, and
 * OnUpdate filters once that time has come. A chosen kind arrives in Add, from a clicked entry or
 * from AddNamed, and goes into the waiting plug or else freely into view.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Input;
using Everglow.Skills;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

/// <summary>The column beside a graph: all nodes that can be added, or what the selected one is about.</summary>
public sealed class NodePalette : Component
{
    const float ListTopInset = 60, FitChipInset = 96, SearchDebounceSeconds = 0.15f, TooltipGap = 8;

    static readonly (string Key, NodeType Type)[] categories =
    [
        ("headers", NodeType.Header), ("nodes", NodeType.Node), ("helpers", NodeType.Helper),
        ("conditionals", NodeType.Conditional), ("activators", NodeType.Activator),
    ];

    [Required] public NodeGraph graph = null!;
    [Required] public SkillForgeInspector WN_Inspector = null!;
    [Required] public TextInput WN_SearchField = null!;
    [Required] public ScrollView list = null!;
    [Required] public SidebarCategory WN_Sidebar_Category = null!;
    /// <summary>Says which plug the nodes must fit.</summary>
    [Required] public SceneObject WN_FitChip = null!;
    [Required] public TextLabel WN_FitChipText = null!;
    [Required] public Button WN_FitChipClear = null!;
    [Required] public UiRect WN_Tooltip = null!;
    [Required] public TextLabel WN_Tooltip_Title = null!, WN_Tooltip_Desc = null!;

    readonly List<SidebarCategory> sidebarCategories = [];
    /// <summary>
    /// The dictionary that the categories were built from. It is compared by reference, so only
    /// another object makes OnEnabled build them again.
    /// </summary>
    Dictionary<string, JObject?>? palettes;
    SidebarCategory? expandedCategory;
    Socket? fit;
    /// <summary>When to look for what was typed.</summary>
    double? searchDue;

    protected override void OnCreated()
    {
        WN_SearchField.Changed.Add(OnSearchChanged);
        WN_SearchField.Submitted.Add(AddNamed);
        WN_FitChipClear.Clicked.Add(ClearFit);
        graph.FitRequested.Add(SetFit);
        graph.Selection.Changed.Add(_ => ClearFit());
        // A click on what is selected already, or on the ground, changes no selection.
        graph.Signals.OnNodePointerClickEvent.Add(_ => GiveUpFit());
        graph.Signals.OnGraphPointerClickEvent.Add(_ => GiveUpFit());
    }

    protected override void OnEnabled()
    {
        if (palettes != CharacterClass.SkillNodes) SetupSidebar();
        (expandedCategory, WN_SearchField.Text, list.Position) = (null, "", new(0, 1));
        // Comes last, because it filters the list with the emptied search and no open category.
        ClearFit();
    }

    protected override void OnUpdate()
    {
        // A null searchDue compares as false, so nothing is filtered here while no search is
        // pending.
        if (searchDue <= Clock.Unscaled) ApplySearchFilter();
    }

    protected override void OnLateUpdate()
    {
        // The plug can vanish or be filled by other means while the list waits for a choice, so
        // this is looked at in each frame.
        if (fit != null && (!fit.Owner.IsAlive || SocketFit.IsFull(fit))) ClearFit();
    }

    void SetupSidebar()
    {
        palettes = CharacterClass.SkillNodes;
        foreach (var old in sidebarCategories) old.Object.Destroy();
        sidebarCategories.Clear();
        foreach (var (key, type) in categories)
        {
            var it = WN_Sidebar_Category.Object.Clone(WN_Sidebar_Category.Transform.Parent).Get<SidebarCategory>()!;
            it.Fill(key, NodeKind.All(type));
            sidebarCategories.Add(it);
        }
    }

    void OnSearchChanged(string _) => searchDue = Clock.Unscaled + SearchDebounceSeconds;

    /// <summary>Unfolds a category, and folds up the one that was open.</summary>
    public void ToggleCategory(SidebarCategory category)
    {
        // While a filter is on, each category is open anyway, so a change here shows only once the
        // filter is gone.
        expandedCategory = expandedCategory == category ? null : category;
        ApplySearchFilter();
    }

    /// <summary>Offers only what fits a plug.</summary>
    void SetFit(Socket socket)
    {
        fit = socket;
        this.OnCancel(ClearFit);
        WN_FitChipText.Text = $"Fits {fit.Owner.Name} · {fit.Label}";
        WN_SearchField.Text = "";
        list.Position = new(0, 1);
        ShowSidebarPage();
        // The field is inactive while the inspector is shown, so ShowSidebarPage has to come
        // first.
        WN_SearchField.Activate();
    }

    void GiveUpFit()
    {
        if (fit != null) ClearFit();
    }

    void ClearFit()
    {
        fit = null;
        this.OnCancel(null);
        ShowSidebarPage();
    }

    /// <summary>Shows the nodes that can be added, or the selected one.</summary>
    void ShowSidebarPage()
    {
        // A waiting plug outranks the selection, since its own node may still be selected.
        bool isPalette = fit != null || graph.Selection.Main == null;
        WN_Inspector.Show(isPalette ? null : graph.Selection.Main);
        (WN_SearchField.Object.IsActive, list.Object.IsActive, WN_FitChip.IsActive) = (isPalette, isPalette, fit != null);
        if (!isPalette) list.VerticalBar?.Object.IsActive = false;      // the list shows it again itself
        var room = (UiRect)list.Transform;
        room.OffsetMax = room.OffsetMax with { Y = fit == null ? -ListTopInset : -FitChipInset };
        ApplySearchFilter();
    }

    void ApplySearchFilter()
    {
        searchDue = null;
        HideTooltip();                             // its node may be gone from under the pointer
        string[] words = WN_SearchField.Text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        bool isFiltered = words.Length > 0 || fit != null;
        // Each word has to occur somewhere in the name, in any order: both fire bo and bo fire
        // keep FireBolt. An empty search passes every name.
        foreach (var it in sidebarCategories)
            it.Show(kind => Array.TrueForAll(words, word => kind.Name.Contains(word, StringComparison.OrdinalIgnoreCase)) &&
                (fit == null || SocketFit.Fits(fit, kind)), isFiltered || it == expandedCategory);
    }

    /// <summary>Adds the node whose name was typed, or the first one that it leaves.</summary>
    void AddNamed(string name)
    {
        // Enter may come before searchDue, and Passed would then still hold the result for the
        // older text.
        ApplySearchFilter();
        name = name.Replace(" ", "");
        var found = sidebarCategories.SelectMany(static it => it.Passed).ToList();
        // A name that starts with the text wins over an earlier one that only contains it.
        var kind = found.Find(kind => kind.Name.StartsWith(name, StringComparison.OrdinalIgnoreCase)) ?? found.FirstOrDefault();
        if (name != "" && kind != null) Add(kind);
    }

    public void Add(NodeKind kind)
    {
        // Kept aside, as ClearFit sets fit to null.
        var socket = fit;
        if (socket != null) WN_SearchField.Text = "";      // it was typed for this plug alone
        ClearFit();
        if (socket == null || graph.SpawnFitted(kind, socket) == null) graph.CreateInView(kind);
    }

    public void ShowTooltip(string title, string text)
    {
        (WN_Tooltip_Title.Text, WN_Tooltip_Desc.Text) = (title, SfMarkup.ToRich(text));
        WN_Tooltip.Object.IsActive = true;
        // PlaceTooltip reads the height, which must be that of the new text.
        Layout.Now(WN_Tooltip);
        PlaceTooltip();
    }

    /// <summary>Puts the tooltip beside the pointer, and whole on the screen.</summary>
    void PlaceTooltip()
    {
        var (room, zoom) = ((UiRect)WN_Tooltip.Parent!, Transform.Scale.X);
        room.ScreenToLocal(InputManager.MousePosition, out var at);
        // Centers the tooltip on the pointer. The limits below then hold its top between -8 and
        // -972 for a room 1080 high and a tooltip of 100.
        float height = WN_Tooltip.Size.Y * zoom, top = at.Y - room.Area.Max.Y + height / 2;
        WN_Tooltip.Scale = Transform.Scale;
        WN_Tooltip.Place = new(((UiRect)Transform).Size.X * zoom + TooltipGap,
            MathF.Max(MathF.Min(top, -TooltipGap), height + TooltipGap - room.Size.Y));
    }

    public void HideTooltip() => WN_Tooltip.Object.IsActive = false;
}
