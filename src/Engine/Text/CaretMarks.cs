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
        for (int i = 0; i < layout.LineCount && From < To; i++)
            if (Part(layout, i, From, To) is { Width: > 0 } part) Fill(painter, place, part, Selection, alpha);
    }

    public void DrawAbove(Painter painter, in Matrix3x2 place, TextLayout layout, Color color, float alpha)
    {
        float thick = Math.Max(1, layout.FontSize / 11);
        for (int i = 0; i < layout.LineCount && ComposedFrom < ComposedTo; i++)
        {
            var part = Part(layout, i, ComposedFrom, ComposedTo);
            if (part.Width > 0) Fill(painter, place, part with { Y = layout.Lines[i].Baseline - 2 * thick, Height = thick }, color, alpha);
        }
        if (!ShowsCaret || layout.LineCount == 0) return;
        var foot = layout.CaretAt(Caret);
        Fill(painter, place, new(foot.X - thick / 2, foot.Y, thick, layout.Lines[layout.LineOf(Caret)].Box.Height),
            Color.A > 0 ? Color : color, alpha);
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
