/*
 * Measures the active children of the row in the space of the divider's parent, late in each
 * frame, and fits the divider's width and horizontal position to them.
 */
using Everglow.Engine.Ui;

namespace Everglow.Toolbox;

/// <summary>A line that is as long as what is shown of a row.</summary>
[LooksOnly, ForArchives]
public sealed class IAPSpanDivider : Component
{
    public UiRect? row;
    public float extendLeft = 12, extendRight = 9;

    protected override void OnLateUpdate()
    {
        if (row == null || Transform is not UiRect { Parent: UiRect above } rect || !Num.Near(rect.AnchorMin.X, rect.AnchorMax.X)) return;
        float from = float.MaxValue, to = float.MinValue;
        foreach (var child in row.Children)
        {
            if (child is not UiRect { Object.IsActive: true } part) continue;
            from = MathF.Min(from, above.ToLocal(part.ToWorld(part.Area.Min)).X);
            to = MathF.Max(to, above.ToLocal(part.ToWorld(part.Area.Max)).X);
        }
        // With no active child the bounds are still reversed, and the divider stays as it was.
        if (from > to) return;
        (from, to) = (from - extendLeft, to + extendRight);
        rect.SetSize(0, to - from);
        // The position is that of the pivot: from 88 to 209 with a pivot of 0.5 gives 148.5.
        rect.Position = rect.Position with { X = from + (to - from) * rect.Pivot.X };
    }
}
