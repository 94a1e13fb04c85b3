namespace Everglow.ContentBuilder;

/// <summary>Arranges rectangles on a page: each is placed as low as possible, above the outline of the previous ones.</summary>
public sealed class Shelf(int pageWidth, int pageHeight)
{
    readonly List<(int X, int Y, int Width)> outline = [(0, 0, pageWidth)];

    /// <summary>The height used so far.</summary>
    public int Height => outline.Max(step => step.Y);

    public bool TryPlace(int width, int height, out int x, out int y)
    {
        (x, y) = (0, int.MaxValue);
        int first = -1;
        for (int i = 0; i < outline.Count; i++)
        {
            int top = TopOver(i, width);
            if (top < 0 || top + height > pageHeight || top >= y) continue;
            (first, x, y) = (i, outline[i].X, top);
        }
        if (first < 0) return false;

        outline.Insert(first, (x, y + height, width));
        int end = x + width;
        for (int i = first + 1; i < outline.Count && outline[i].X < end;)
        {
            var (left, top, wide) = outline[i];
            outline.RemoveAt(i);
            if (left + wide <= end) continue;
            outline.Insert(i, (end, top, left + wide - end));
            break;
        }
        return true;
    }

    /// <summary>The height of the outline below a rectangle that starts at one of its steps; -1 if it does not fit on the page.</summary>
    int TopOver(int step, int width)
    {
        if (outline[step].X + width > pageWidth) return -1;
        int top = 0;
        for (; width > 0; step++)
        {
            top = Math.Max(top, outline[step].Y);
            width -= outline[step].Width;
        }
        return top;
    }
}
