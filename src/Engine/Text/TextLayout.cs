using System.Numerics;
using Everglow.Engine.Core;

namespace Everglow.Engine.Text;

/// <summary>The positions of a text's lines and glyphs, relative to the component that shows it.</summary>
public sealed class TextLayout
{
    internal TextLine[] LineList = [];
    internal TextGlyph[] GlyphList = [];
    internal readonly List<string> Links = [];
    internal int LineCount, GlyphCount;
    /// <summary>Whether parts of the text run from right to left.</summary>
    internal bool IsMixed;
    /// <summary>Whether the text as a whole does.</summary>
    internal bool RunsBack;

    internal TextLayout() { }

    internal void Clear()
    {
        (LineList, GlyphList, LineCount, GlyphCount) = ([], [], 0, 0);
        Links.Clear();
    }

    public ReadOnlySpan<TextLine> Lines => LineList.AsSpan(0, LineCount);

    /// <summary>The characters including spaces, in order; their colours may be changed at any time.</summary>
    public Span<TextGlyph> Glyphs => GlyphList.AsSpan(0, GlyphCount);

    /// <summary>The font size that auto size has found, or the one that was set.</summary>
    public float FontSize { get; internal set; }

    /// <summary>Whether a part of the text did not fit and is missing.</summary>
    public bool IsCut { get; internal set; }

    /// <summary>The rectangle around all lines.</summary>
    public Rect Bounds
    {
        get
        {
            if (LineCount == 0) return default;
            var all = LineList[0].Box;
            for (int i = 1; i < LineCount; i++) all = all.Including(LineList[i].Box);
            return all;
        }
    }

    /// <summary>The line that contains a character of the source text; tags count as characters.</summary>
    public int LineOf(int character)
    {
        int line = 0;
        while (line + 1 < LineCount && LineList[line + 1].First <= character) line++;
        return line;
    }

    /// <summary>The position of a caret before a character of the source text, at the bottom of its line.</summary>
    public Vector2 CaretAt(int character)
    {
        if (LineCount == 0) return default;
        int line = LineOf(character);
        return new(PlaceOf(line, character), LineList[line].Box.Y);
    }

    internal float PlaceOf(int at, int character)
    {
        ref readonly var line = ref LineList[at];
        float x = line.Box.X;
        for (int i = line.FirstGlyph; i < line.FirstGlyph + line.GlyphCount; i++)
        {
            ref readonly var glyph = ref GlyphList[i];
            if (glyph.Source >= character) return glyph.Begin;
            x = glyph.End;
        }
        return x;
    }

    /// <summary>The index in the source text at which a caret is nearest to a point.</summary>
    public int CharacterAt(Vector2 point)
    {
        if (LineCount == 0) return 0;
        int at = 0;
        while (at + 1 < LineCount && point.Y < LineList[at].Box.Y) at++;
        ref readonly var line = ref LineList[at];
        if (IsMixed) return NearestIn(line, point.X);
        for (int i = line.FirstGlyph; i < line.FirstGlyph + line.GlyphCount; i++)
            if (point.X < GlyphList[i].Box.Center.X) return GlyphList[i].Source;
        return line.End;
    }

    int NearestIn(in TextLine line, float x)
    {
        int place = line.End, stop = line.FirstGlyph + line.GlyphCount;
        float least = float.PositiveInfinity;
        for (int i = line.FirstGlyph; i < stop; i++)
        {
            ref readonly var glyph = ref GlyphList[i];
            float distance = Math.Max(Math.Abs(x - glyph.Box.Center.X) - glyph.Box.Width / 2, 0);
            if (distance >= least || glyph.Box.Width <= 0) continue;
            least = distance;
            int next = i + 1;
            while (next < stop && GlyphList[next].Source == glyph.Source) next++;
            bool isBehind = x > glyph.Box.Center.X != glyph.RunsBack;
            place = !isBehind ? glyph.Source : next < stop ? GlyphList[next].Source : line.End;
        }
        return place;
    }

    /// <summary>The name of the link at a point, or null.</summary>
    public string? LinkAt(Vector2 point)
    {
        foreach (ref readonly var glyph in Glyphs)
            if (glyph.Link >= 0 && glyph.Box.Contains(point)) return Links[glyph.Link];
        return null;
    }
}

/// <summary>One line of a laid out text.</summary>
/// <param name="First">The index in the source text of its first character.</param>
/// <param name="End">The index in the source text after its last character, without a line break or space at the end.</param>
public readonly record struct TextLine(int First, int End, float Baseline, Rect Box, int FirstGlyph, int GlyphCount)
{
    public float Width => Box.Width;
}

/// <summary>One character of a text layout.</summary>
public struct TextGlyph
{
    internal const ushort Nothing = ushort.MaxValue - 1;

    public Color Color;
    /// <summary>Its position and width, and the height of its line.</summary>
    public Rect Box { get; internal set; }
    /// <summary>Its index in the source text, tags included.</summary>
    public int Source { get; internal set; }

    internal Font Font;
    internal Vector2 Origin;
    internal float Size;
    internal int Link;
    internal ushort Id;
    internal GlyphLook Look;
    internal Color Own;     // colour from its tags; without them only its alpha is used, with the colour of the text
    internal bool IsStruck, HasOwnColor, RunsBack;

    /// <summary>The side on which one begins to read it.</summary>
    internal readonly float Begin => RunsBack ? Box.X + Box.Width : Box.X;
    internal readonly float End => RunsBack ? Box.X : Box.X + Box.Width;
}

/// <summary>Simulated styles, for fonts without an italic or bold variant.</summary>
[Flags]
enum GlyphLook : byte { Plain, Slanted, Bold }
