/*
 * Shows one type of node as a heading with a count and a list that folds. Fill creates the
 * entries, and Show then switches each of them on or off by the palette's filter. The IsActive of
 * an entry is also the record of that result, which Passed reads when a typed name is to be added,
 * so hiding an entry for another reason would take it out of that choice.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>All nodes of one type, to be folded out.</summary>
public sealed class SidebarCategory : Component
{
    [Required] public Button button = null!;
    [Required] public TextLabel text = null!, count = null!;
    [Required] public SidebarTooltip tooltip = null!;
    [Required] public Transform chevron = null!;
    [Required] public SceneObject nodeList = null!;
    [Required] public SidebarEntry entry = null!;

    readonly List<SidebarEntry> entries = [];

    /// <summary>The nodes that have passed the filter.</summary>
    public IEnumerable<NodeKind> Passed => entries.Where(static it => it.Object.IsActive).Select(static it => it.Kind);

    protected override void OnCreated() => button.Clicked.Add(() => Object.GetAbove<NodePalette>()!.ToggleCategory(this));

    /// <summary>
    /// Adds to entries without clearing them, so a second call on the same category would list its
    /// nodes twice.
    /// </summary>
    public void Fill(string key, IEnumerable<NodeKind> kinds)
    {
        (Object.Name, text.Text) = ("Category_" + key, Util.UppercaseFirst(key));
        (tooltip.Title, tooltip.Text) = (text.Text, $"Category containing {key} nodes");
        foreach (var kind in kinds.OrderBy(static kind => kind.Name, NameComparer.Default))
        {
            entries.Add(entry.Object.Clone(nodeList.Transform).Get<SidebarEntry>()!);
            entries[^1].Show(kind);
        }
    }

    /// <summary>Shows those nodes that pass a filter.</summary>
    /// <param name="isOpen">Whether they are shown now, and not only counted.</param>
    public void Show(Predicate<NodeKind> filter, bool isOpen)
    {
        int shown = 0;
        foreach (var it in entries)
        {
            // Entries are tested in a folded category too, for the count and Passed need the
            // result.
            it.Object.IsActive = filter(it.Kind);
            if (it.Object.IsActive) shown++;
        }
        (Object.IsActive, nodeList.IsActive) = (shown > 0, isOpen);
        count.Text = $"{shown}";
        chevron.Angles = new(0, 0, isOpen ? 0 : 90);
    }
}
