using System.Numerics;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Ui;

/// <summary>Children in cells of one size, row after row.</summary>
[ForArchives]
public sealed class GridGroup : LayoutGroup
{
    Vector2 cell = new(100, 100);
    int columns;

    public Vector2 Cell { get => cell; set => Set(ref cell, value); }
    /// <summary>Cells per row; 0 for as many as fit.</summary>
    public int Columns { get => columns; set => Set(ref columns, value); }

    private protected override int Axis => 0;
    internal override bool SetsSize(int axis) => true;

    int ColumnsIn(UiRect rect) =>
        columns > 0 ? columns : Math.Max(1, (int)((rect.Size.X - Around(0) + Spacing + 0.01f) / (cell.X + Spacing)));
    float Length(int axis, int cells) => cells == 0 ? 0 : cells * (cell[axis] + Spacing) - Spacing;

    internal override Sizes Measure(UiRect rect, int axis)
    {
        int count = 0;
        foreach (var child in rect.ChildList)
            if (Counts(child, out _)) count++;
        // All widths are set before heights are measured.
        int most = axis == 1 ? (count + ColumnsIn(rect) - 1) / ColumnsIn(rect) : columns > 0 ? columns : count;
        int least = axis == 1 || columns > 0 ? most : Math.Min(1, count);
        return new(Length(axis, least) + Around(axis), Length(axis, most) + Around(axis), 0);
    }

    internal override void Arrange(UiRect rect, int axis)
    {
        int index = 0, inRow = ColumnsIn(rect);
        float start = Before(axis);
        if (axis == 0) start += MathF.Max(0, rect.Size.X - Around(0) - Length(0, inRow)) * AlignOn(0);
        foreach (var child in rect.ChildList)
        {
            if (!Counts(child, out var it)) continue;
            int place = axis == 0 ? index % inRow : index / inRow;
            Layout.Put(it, axis, start + place * (cell[axis] + Spacing), cell[axis]);
            index++;
        }
    }
}
