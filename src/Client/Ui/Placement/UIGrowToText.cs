using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>Makes a box higher until its text fits.</summary>
[LooksOnly, ForArchives]
public sealed class UIGrowToText : Component
{
    /// <summary>The text; the difference between its height and the box's stays the same.</summary>
    [Required] public TextLabel label = null!;
    /// <summary>The free space to the screen's edges; a longer text is cut.</summary>
    public float margin = 40;

    float least;

    protected override void OnCreated() => least = (Transform as UiRect)?.Size.Y ?? 0;

    protected override void OnLateUpdate()
    {
        if (Transform is not UiRect { RootCanvas: { } root } rect || !label.Object.IsActiveInScene) return;
        var room = label.Rect.Size;
        float wanted = rect.Size.Y - room.Y + label.Measure(room.X).Y;
        float height = Math.Clamp(wanted, least, MathF.Max(least, root.Rect.Size.Y / rect.Scale.Y - margin));
        if (MathF.Abs(height - rect.Size.Y) > 0.5f) rect.SetSize(1, height);
    }
}
