using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>All nodes of one type, to be folded out.</summary>
public sealed class PaletteCategory : Component
{
    [Required] public Button button = null!;
    [Required] public TextLabel text = null!, count = null!;
    [Required] public Transform chevron = null!;
    [Required] public SceneObject list = null!;
    [Required] public PaletteEntry entry = null!;

    readonly List<PaletteEntry> entries = [];

    /// <summary>The nodes that have passed the filter.</summary>
    public IEnumerable<NodeKind> Passed => entries.Where(static it => it.Object.IsActive).Select(static it => it.Kind);

    public void Fill(string name, IEnumerable<NodeKind> kinds)
    {
        (Object.Name, text.Text) = (name, name);
        foreach (var kind in kinds.OrderBy(static kind => kind.Name, NameComparer.Default))
        {
            entries.Add(entry.Object.Clone(list.Transform).Get<PaletteEntry>()!);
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
            it.Object.IsActive = filter(it.Kind);
            if (it.Object.IsActive) shown++;
        }
        (Object.IsActive, list.IsActive) = (shown > 0, isOpen);
        count.Text = $"{shown}";
        chevron.Angles = new(0, 0, isOpen ? 0 : 90);
    }
}
