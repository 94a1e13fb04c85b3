using System.Runtime.InteropServices;
using System.Text;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using SkiaSharp;

namespace Everglow.Engine.Text;

/// <summary>A font that comes with the game, with its fallback fonts.</summary>
public sealed class Font
{
    const int Measured = 2048;
    internal const ushort Box = ushort.MaxValue;
    internal const string DefaultName = "Fonts/Text";

    static (Catalog Catalog, Font Font)? standard;

    readonly FontLinks links;
    readonly SKTypeface? face;
    readonly SKFont? measure;
    readonly FontGlyph[] common = new FontGlyph[0x500];
    readonly Dictionary<int, FontGlyph> others = [];
    readonly float[] widths = new float[1];
    readonly ushort[] asked = new ushort[1];
    Font? bold, italic;
    Font[]? order;

    internal Font(string name, byte[] file, FontLinks links) : this(name, links, Open(file, out var shaper), shaper) { }

    /// <summary>A font of the system.</summary>
    internal Font(SKTypeface face) : this(face.FamilyName, FontLinks.None, face, new(face)) => IsOfSystem = true;

    Font(string name, FontLinks links, SKTypeface? face, Shaper? shaper)
    {
        (Name, this.links, this.face, Shaper) = (name, links, face, shaper);
        Number = Interlocked.Increment(ref count);
        if (face == null) return;
        measure = new(face, Measured) { Hinting = SKFontHinting.None, LinearMetrics = true, Subpixel = true };
        var metrics = measure.Metrics;
        Ascent = -metrics.Ascent / Measured;
        Descent = metrics.Descent / Measured;
        Gap = metrics.Leading / Measured;
        StrikePlace = -(metrics.StrikeoutPosition ?? -0.3f * Measured) / Measured;
        StrikeWidth = Math.Max(0.04f, (metrics.StrikeoutThickness ?? 0) / Measured);
    }

    static SKTypeface? Open(byte[] file, out Shaper? shaper)
    {
        shaper = null;
        if (file.Length == 0) return null;
        // Pinned: the native libraries read from it for as long as the font exists.
        byte[] held = GC.AllocateUninitializedArray<byte>(file.Length, pinned: true);
        file.CopyTo(held, 0);
        nint start = Marshal.UnsafeAddrOfPinnedArrayElement(held, 0);
        shaper = new(held);
        return SKTypeface.FromData(SKData.Create(start, held.Length, static (_, _) => { }, held))
            ?? throw new InvalidDataException("this is no font");
    }

    static int count;

    public string Name { get; }
    /// <summary>How far letters reach above the baseline, in em.</summary>
    public float Ascent { get; } = 0.95f;
    /// <summary>How far letters reach below the baseline, in em.</summary>
    public float Descent { get; } = 0.25f;
    /// <summary>The distance between two baselines, in em.</summary>
    public float LineHeight => Above + Below;

    /// <summary>The part of the line height above the baseline. Extra line spacing is added above and below in equal parts.</summary>
    internal float Above => Ascent + Spread;
    internal float Below => Descent + Gap + Spread;
    float Spread => links.Line > 0 ? (links.Line - Ascent - Descent - Gap) / 2 : 0;
    float Gap { get; }
    internal float StrikePlace { get; } = 0.3f;
    internal float StrikeWidth { get; } = 0.05f;
    internal float BoxWidth => face == null ? 0.5f : 0.6f;
    internal int Number { get; }
    internal bool IsOfSystem { get; }
    internal bool IsHeavy => face?.FontWeight >= (int)SKFontStyleWeight.SemiBold;
    internal SKTypeface? Face => face;
    internal Shaper? Shaper { get; }
    internal Font? Bold => bold ??= links.Find(links.Bold);
    internal Font? Italic => italic ??= links.Find(links.Italic);

    /// <summary>The font of labels that name none. Without content folder every character is drawn as a box.</summary>
    public static Font Default
    {
        get
        {
            var catalog = Library.Catalog;
            if (standard is { } known && known.Catalog == catalog) return known.Font;
            var font = Library.Has<Font>(DefaultName) ? Library.Load<Font>(DefaultName)! : new Font("", [], FontLinks.None);
            standard = (catalog, font);
            return font;
        }
    }

    internal static void Join(Host host)
    {
        GlyphPages.Forget();
        TextBlock.Reset();
        SystemFonts.Join(host);
    }

    /// <summary>Whether the font itself has a glyph for that character.</summary>
    public bool Has(Rune rune) => measure?.GetGlyph(rune.Value) > 0;

    /// <summary>Whether the font, one of its fallbacks or one of the system has a glyph for that character, as far as known.</summary>
    public bool HasAny(Rune rune) => Get(rune.Value).Id != Box;

    /// <summary>The width of a character in em.</summary>
    public float Advance(Rune rune) => Get(rune.Value).Advance;

    internal FontGlyph Get(int rune)
    {
        if ((uint)rune < (uint)common.Length)
        {
            ref var known = ref common[rune];
            return known.Font != null ? known : known = Find(rune);
        }
        if (!others.TryGetValue(rune, out var glyph)) others[rune] = glyph = Find(rune);
        return glyph;
    }

    /// <summary>Looks a character up again when it is needed next.</summary>
    internal void Forget(int rune)
    {
        if ((uint)rune < (uint)common.Length) common[rune] = default;
        else others.Remove(rune);
    }

    FontGlyph Find(int rune)
    {
        foreach (var font in order ??= [.. Helpers()])
            if (font.OwnGlyph(rune) is { } glyph) return glyph;
        return SystemFonts.Find(this, rune) ?? new(this, Box, BoxWidth);
    }

    /// <summary>The glyph of a character in this font itself.</summary>
    internal FontGlyph? OwnGlyph(int rune)
    {
        if (measure?.GetGlyph(rune) is not (> 0 and var id)) return null;
        if (rune is >= '0' and <= '9') id = Shaper!.Digit(rune);
        return new(this, id, WidthOf(id));
    }

    /// <summary>Whether it has a character and can draw it: fonts of coloured pictures have no outlines.</summary>
    internal bool HasOutline(int rune)
    {
        using var path = measure?.GetGlyph(rune) is > 0 and var glyph ? measure.GetGlyphPath(glyph) : null;
        return path is { IsEmpty: false };
    }

    internal float WidthOf(ushort glyph)
    {
        asked[0] = glyph;
        measure!.GetGlyphWidths(asked, widths, default);
        return widths[0] / Measured;
    }

    /// <summary>This font, its fallbacks, and their fallbacks.</summary>
    List<Font> Helpers()
    {
        List<Font> all = [this];
        for (int i = 0; i < all.Count; i++)
            foreach (string name in all[i].links.Fallback)
                if (all[i].links.Find(name) is { } next && !all.Contains(next)) all.Add(next);
        return all;
    }
}

/// <summary>A glyph and the font that contains it; its width in em.</summary>
readonly record struct FontGlyph(Font Font, ushort Id, float Advance);
