using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Story;

/// <summary>The plate with a speaker's name, as wide as that needs. A subtitle without room beside the name stands below it.</summary>
[LooksOnly]
public sealed class SpeakerPlate : Component
{
    [Required] public TextLabel title = null!, subtitle = null!;
    [Required] public HorizontalGroup row = null!;
    [Required] public VerticalGroup column = null!;
    [Required] public LayoutElement element = null!;
    /// <summary>Behind it, a page has its buttons.</summary>
    public float maxWidth = 780;

    (string Title, string Subtitle) shown;

    protected override void OnLateUpdate()
    {
        if (shown == (title.Text, subtitle.Text)) return;
        shown = (title.Text, subtitle.Text);
        float edges = row.Padding.X + row.Padding.Y, above = title.PreferredWidth, below = subtitle.PreferredWidth;
        bool isColumn = edges + above + row.Spacing + below > maxWidth;
        // The rectangle has one group at a time.
        if (isColumn) row.Enabled = false;
        column.Enabled = isColumn;
        row.Enabled = !isColumn;
        element.PreferredWidth = isColumn ? MathF.Min(edges + MathF.Max(above, below), maxWidth) : -1;
    }
}
