using System.Numerics;
using Everglow.Engine.Core;

namespace Everglow.Engine.Text;

/// <summary>Where the lines and letters of a text stand, in the space of what shows it.</summary>
public sealed class TextLayout
{
    internal TextLine[] LineList = [];
    internal TextGlyph[] GlyphList = [];
    internal readonly List<string> Links = [];
    internal int LineCount, GlyphCount;

    internal TextLayout() { }

    public ReadOnlySpan<TextLine> Lines => LineList.AsSpan(0, LineCount);

    /// <summary>The letters and spaces in their order; their colours may be changed at any time.</summary>
    public Span<TextGlyph> Glyphs => GlyphList.AsSpan(0, GlyphCount);

    /// <summary>The size of the letters that auto size has found, else the one that was set.</summary>
    public float FontSize { get; internal set; }

    /// <summary>Whether some of the text did not fit and is left out.</summary>
    public bool IsCut { get; internal set; }

    /// <summary>What the lines cover.</summary>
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

    /// <summary>The line that holds a character of the source, tags counted.</summary>
    public int LineOf(int character)
    {
        int line = 0;
        while (line + 1 < LineCount && LineList[line + 1].First <= character) line++;
        return line;
    }

    /// <summary>Where a caret stands before a character of the source: the foot of its line.</summary>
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
            if (glyph.Source >= character) return glyph.Box.X;
            x = glyph.Box.X + glyph.Box.Width;
        }
        return x;
    }

    /// <summary>The character of the source before which a caret lies nearest to a point.</summary>
    public int CharacterAt(Vector2 point)
    {
        if (LineCount == 0) return 0;
        int at = 0;
        while (at + 1 < LineCount && point.Y < LineList[at].Box.Y) at++;
        ref readonly var line = ref LineList[at];
        for (int i = line.FirstGlyph; i < line.FirstGlyph + line.GlyphCount; i++)
            if (point.X < GlyphList[i].Box.Center.X) return GlyphList[i].Source;
        return line.End;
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
/// <param name="First">The first character of the source that belongs to it.</param>
/// <param name="End">Where its text ends in the source, a line break or the space at its end not counted.</param>
public readonly record struct TextLine(int First, int End, float Baseline, Rect Box, int FirstGlyph, int GlyphCount)
{
    public float Width => Box.Width;
}

/// <summary>One letter of a laid out text.</summary>
public struct TextGlyph
{
    internal const ushort Nothing = ushort.MaxValue - 1;

    public Color Color;
    /// <summary>Its place and width, as high as its line.</summary>
    public Rect Box { get; internal set; }
    /// <summary>Its place in the source, tags counted.</summary>
    public int Source { get; internal set; }

    internal Font Font;
    internal Vector2 Origin;
    internal float Size;
    internal int Link;
    internal ushort Id;
    internal GlyphLook Look;
    internal Color Own;     // from its tags; the colour of the text where they name none, but for its alpha
    internal bool IsStruck, HasOwnColor;
}

/// <summary>What is done to a letter whose font has no slanted or bold sister.</summary>
[Flags]
enum GlyphLook : byte { Plain, Slanted, Bold }
