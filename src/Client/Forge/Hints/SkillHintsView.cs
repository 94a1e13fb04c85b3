/*
 * Keeps the list of open hints in step with the graph. An edit sets a short delay, after which
 * OnUpdate calls Refresh to analyze the graph again; enabling and dismissing refresh at once.
 * Apply carries the hints over to the nodes' marks, the chip, the list and Changed, so whatever
 * alters active must call it afterwards.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Forge;

/// <summary>Looks for steps that may not work, a moment after each change of a graph, and leads to them.</summary>
public sealed class SkillHintsView : Component
{
    const float Debounce = 0.3f, PopupMaxHeight = 360, Margin = 12;

    [Required] public NodeGraph graph = null!;
    [Required] public Button chip = null!;
    [Required] public TextLabel chipText = null!;
    /// <summary>Closes the list with a click elsewhere.</summary>
    [Required] public Button blocker = null!;
    [Required] public UiRect popup = null!, list = null!;
    [Required] public HintRow row = null!;

    /// <summary>All hints that nobody has dismissed.</summary>
    readonly List<SkillHints.Hint> active = [];
    RowPool<HintRow> rows = null!;
    /// <summary>When to look again.</summary>
    double? due;

    /// <summary>The skill in the graph, for which hints are dismissed.</summary>
    [CodeOnly] public int SkillId { get; set; }
    public IEnumerable<SkillHints.Hint> HintsFor(string nodeId) => active.Where(hint => hint.NodeId == nodeId);
    public Signal Changed { get; } = new();

    bool IsOpen
    {
        get => popup.Object.IsActive;
        set
        {
            popup.Object.IsActive = blocker.Object.IsActive = value;
            this.OnCancel(value ? () => IsOpen = false : null);
        }
    }

    protected override void OnCreated()
    {
        rows = new(row);
        blocker.Clicked.Add(() => IsOpen = false);
        chip.Clicked.Add(() =>
        {
            IsOpen = !IsOpen;
            if (IsOpen) ShowRows();
        });
    }

    protected override void OnEnabled()
    {
        Hear(graph.Edited, Schedule);
        Refresh();
    }

    protected override void OnDisabled() => IsOpen = false;

    protected override void OnUpdate()
    {
        // Comparing with null gives false, so nothing runs while no look is due.
        if (due <= Clock.Unscaled) Refresh();
    }

    void Schedule()
    {
        // Each edit moves the time on, so a quick series of edits leads to one analysis, 0.3
        // seconds after the last.
        due = Clock.Unscaled + Debounce;
        // Hints whose node is gone or has become another entry do not wait for the delay.
        if (active.RemoveAll(hint => graph.GetNode(hint.NodeId)?.EntryName != hint.Entry) > 0) Apply();
    }

    void Refresh()
    {
        due = null;
        active.Clear();
        active.AddRange(SkillHints.Analyze(graph, SkillId).Where(hint => !SkillHints.IsDismissed(SkillId, hint)));
        Apply();
    }

    public void Dismiss(SkillHints.Hint hint)
    {
        SkillHints.Dismiss(SkillId, hint);
        Refresh();
    }

    void Apply()
    {
        var hinted = active.Select(static hint => hint.NodeId).ToHashSet();
        foreach (var node in graph.Nodes) node.HasHint = hinted.Contains(node.ID);
        chip.Object.IsActive = active.Count > 0;
        chipText.Text = $"Hints ({active.Count})";
        // Can close the list when the last hint goes, but never opens it.
        IsOpen &= active.Count > 0;
        if (IsOpen) ShowRows();
        Changed.Raise();
    }

    void ShowRows()
    {
        rows.Show(active, (it, hint) => it.Show(this, hint));
        // The list must be laid out before its size is read. A height of 200 gives a popup of 212,
        // and one of 500 is cut to 360 and gives 372.
        Layout.Now(list);
        popup.SetSize(1, MathF.Min(list.Size.Y, PopupMaxHeight) + Margin);
    }

    /// <summary>Selects the node of a hint and brings it into view.</summary>
    internal void GoTo(SkillHints.Hint hint)
    {
        IsOpen = false;
        if (graph.GetNode(hint.NodeId) is not { } node) return;
        graph.Selection.Select(node);
        graph.FrameNode(node);
    }
}
