using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;

namespace Everglow.Engine.Text;

/// <summary>Draws selection, caret and the underline of text that is still being composed, on a label that is edited.</summary>
sealed class CaretMarks
{
    static readonly Color Selection = Color.Parse("#3FA7B870");

    public int From, To, Caret, ComposedFrom, ComposedTo;
    public bool ShowsCaret;
    /// <summary>The colour of the caret; transparent uses that of the text.</summary>
    public Color Color = Color.Clear;

    public void DrawBelow(Painter painter, in Matrix3x2 place, TextLayout layout, float alpha)
    {
        for (int i = 0; i < layout.LineCount && From < To; i++) Fill(painter, place, layout, i, (From, To), 0, Selection, alpha);
    }

    public void DrawAbove(Painter painter, in Matrix3x2 place, TextLayout layout, Color color, float alpha)
    {
        float thick = Math.Max(1, layout.FontSize / 11);
        for (int i = 0; i < layout.LineCount && ComposedFrom < ComposedTo; i++)
            Fill(painter, place, layout, i, (ComposedFrom, ComposedTo), thick, color, alpha);
        if (!ShowsCaret || layout.LineCount == 0) return;
        var foot = layout.CaretAt(Caret);
        Fill(painter, place, new(foot.X - thick / 2, foot.Y, thick, layout.Lines[layout.LineOf(Caret)].Box.Height),
            Color.A > 0 ? Color : color, alpha);
    }

    /// <summary>Marks a part of a line; with a thickness, only by a line below it.</summary>
    static void Fill(Painter painter, in Matrix3x2 place, TextLayout layout, int line, (int From, int To) part, float thick, Color color,
        float alpha)
    {
        float foot = layout.Lines[line].Baseline - 2 * thick;
        if (!layout.IsMixed)
        {
            Mark(painter, place, Part(layout, line, part.From, part.To));
            return;
        }
        // What follows each other in the text need not stand side by side.
        var (first, count) = (layout.Lines[line].FirstGlyph, layout.Lines[line].GlyphCount);
        foreach (ref readonly var glyph in layout.Glyphs.Slice(first, count))
            if (glyph.Source >= part.From && glyph.Source < part.To) Mark(painter, place, glyph.Box);

        void Mark(Painter painter, in Matrix3x2 place, Rect area)
        {
            if (area.Width > 0) Fill(painter, place, thick > 0 ? area with { Y = foot, Height = thick } : area, color, alpha);
        }
    }

    static Rect Part(TextLayout layout, int line, int from, int to)
    {
        ref readonly var it = ref layout.Lines[line];
        from = Math.Max(from, it.First);
        int next = line + 1 < layout.LineCount ? layout.Lines[line + 1].First : int.MaxValue;
        if (from >= to || from >= next) return default;
        float left = layout.PlaceOf(line, from), right = layout.PlaceOf(line, Math.Min(to, next));
        // A selected line break is drawn as a narrow stripe.
        if (to >= next) right = Math.Max(right, left + layout.FontSize / 4);
        return new(left, it.Box.Y, right - left, it.Box.Height);
    }

    static void Fill(Painter painter, in Matrix3x2 place, Rect area, Color color, float alpha) =>
        painter.Quad(place, area, Texture.White, new(0, 0, 1, 1), color.WithAlpha(color.A * alpha));
}
