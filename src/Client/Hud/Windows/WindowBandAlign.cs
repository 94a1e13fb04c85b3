using Everglow.Engine.Ui;
using Everglow.Story;

namespace Everglow.Hud;

/// <summary>
/// Moves the row of a popup's panels: a single one goes to the middle or the right, and the others keep their place when one closes.
/// </summary>
public sealed class WindowBandAlign : Component
{
    const float LeftMargin = 10, RightMargin = 50;
    const int RightColumn = 2;

    HorizontalGroup? hlg;
    UiRect? rt;

    int lastCount = -1, lastFirstColumn = -1;
    float lastRowWidth = float.NaN, lastTotal = float.NaN, lastFirstWidth = float.NaN, lastLeftEdge;
    List<UiRect> lastOrder = [], order = [];
    List<float> lastWidths = [], widths = [];

    protected override void OnCreated() => (hlg, rt) = (Object.Get<HorizontalGroup>(), Transform as UiRect);

    protected override void OnLateUpdate()
    {
        if (hlg == null || rt == null) return;
        int column = Collect(out float total);
        float first = widths.Count > 0 ? widths[0] : 0, band = rt.Size.X;
        if (order.Count == lastCount && column == lastFirstColumn && Num.Near(band, lastRowWidth) && Num.Near(total, lastTotal)
            && Num.Near(first, lastFirstWidth))
            return;
        int before = lastCount;
        (lastCount, lastFirstColumn, lastRowWidth, lastTotal, lastFirstWidth) = (order.Count, column, band, total, first);
        if (order.Count == 0 || band <= 0) Solve(0, 0);
        else if (total >= band - LeftMargin - RightMargin) Solve(0, total);
        else Solve(Centre(before, column, total, first, band), total);
    }

    /// <summary>Reads the order and the widths of the open panels.</summary>
    /// <returns>The column of its first panel.</returns>
    int Collect(out float total)
    {
        order.Clear();
        widths.Clear();
        (total, int column) = (0, 1);
        for (int i = 0; i < Transform.Children.Count; i++)
        {
            if (Transform.Children[i] is not UiRect { Object.IsActive: true } rect
                || rect.Object.Get<LayoutElement>() is { Enabled: true, Ignore: true })
                continue;
            if (order.Count == 0) column = rect.Object.Get<UIApopListManager>()?.panelPosition ?? 1;
            order.Add(rect);
            widths.Add(rect.Size.X);
            total += rect.Size.X;
        }
        if (order.Count > 1) total += hlg!.Spacing * (order.Count - 1);
        return column;
    }

    /// <summary>The distance from the middle of the band to the middle of the row.</summary>
    float Centre(int before, int column, float total, float first, float band)
    {
        float half = total / 2, lowest = half + LeftMargin - band / 2, highest = band / 2 - RightMargin - half;
        float wanted = before >= 0 && order.Count < before && Anchored(total) is { } kept ? kept
            : column < RightColumn ? half - first / 2 : highest;
        return MathF.Min(MathF.Max(wanted, lowest), highest);
    }

    /// <summary>Where the row has to be so that its first remaining panel keeps its left edge.</summary>
    float? Anchored(float total)
    {
        float now = 0;
        for (int i = 0; i < order.Count; i++)
        {
            if (lastOrder.IndexOf(order[i]) is >= 0 and var old)
            {
                float then = 0;
                for (int k = 0; k < old; k++) then += lastWidths[k] + hlg!.Spacing;
                return total / 2 + (then + lastLeftEdge - now);
            }
            now += widths[i] + hlg!.Spacing;
        }
        return null;
    }

    void Solve(float centre, float total)
    {
        int margin = Num.Round(MathF.Abs(centre) * 2);
        var padding = hlg!.Padding;
        (padding.X, padding.Y) = centre > 0 ? (margin, 0) : (0, margin);
        hlg.Padding = padding;
        lastLeftEdge = (centre > 0 ? margin : -margin) / 2f - total / 2;
        (lastOrder, order, lastWidths, widths) = (order, lastOrder, widths, lastWidths);
    }
}
