using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>Stays free while a notice is shown at the lower edge: the notice stands above it.</summary>
public sealed class BelowNotices : Component
{
    static readonly List<BelowNotices> shown = [];

    protected override void OnEnabled() => shown.Add(this);
    protected override void OnDisabled() => shown.Remove(this);

    /// <summary>How far the highest one reaches up from the lower edge of an area; 0 if there is none.</summary>
    internal static float HeightIn(UiRect area)
    {
        float height = 0;
        foreach (var it in shown)
        {
            area.ScreenToLocal(((UiRect)it.Transform).AreaOnScreen().Max, out var top);
            height = MathF.Max(height, top.Y - area.Area.Y);
        }
        return height;
    }
}
