/*
 * Keeps the settings of one text and turns them into quads in two cached stages. Set and Renew
 * raise Version; Refresh compares it with the version laid out last and, if that or the area
 * differs, lets the shared Typesetter fill Layout, then writes the glyph colours. Draw calls
 * Prepare, which rebuilds the quads only when view, sizes or glyph pages demand it, and paints
 * shadow, outline and letters in that order. Draw never lays out, so Refresh has to come first.
 * Texts of archives share one budget of letters, which Take charges and Rest gives back.
 */
using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;

namespace Everglow.Engine.Text;

/// <summary>A text with its settings, layout and vertices; labels and texts in the world share this code.</summary>
sealed class TextBlock
{
    /// <summary>
    /// A picture of a glyph or a strike line. At is in the owner's local units, so the quad stays
    /// valid while only the place moves. Glyph is the index in Layout.Glyphs from which the colour
    /// is read when drawing, so new colours need no rebuild.
    /// </summary>
    struct Quad
    {
        public Rect At, Uv;
        public Texture Texture;
        public int Glyph;
    }

    /// <summary>Letters in all texts that archives show at once. A screen has some thousand.</summary>
    const int MostInArchives = 500_000;
    static int inArchives;

    /// <summary>
    /// This text's own share of inArchives, 0 while it is not counted.
    /// </summary>
    int counted;
    Quad[] quads = [], edges = [], halos = [];
    /// <summary>
    /// The arrays may be longer than their content, so only the counts tell what is valid. Version
    /// counts up from 0, so -1 makes the first Refresh lay out.
    /// </summary>
    int quadCount, edgeCount, haloCount, builtPages = -1, laidOut = -1;
    /// <summary>
    /// One bit for each glyph page that the current quads use; Draw reports them even when nothing
    /// was rebuilt.
    /// </summary>
    uint usedPages;
    Matrix3x2 lastView, builtView;
    float builtEdge, builtHalo, seenBottom, seenTop;
    bool isSnapped, isBuilt, wasGrowing;
    Rect area;
    Color color = new(-1, 0, 0);

    public string Text = "";
    public Font? Font;
    public float Size = 20;
    public bool Rich = true, Wrap = true;
    public Align Align;
    public Overflow Overflow;
    public int MaxLines;
    public Vector2 AutoSize;
    public Func<Vector2, Color, Color>? Shade;

    /// <summary>Changes with every change of text or settings.</summary>
    public int Version { get; private set; }
    public TextLayout Layout { get; } = new();

    /// <summary>Assigns a setting; returns whether it has changed.</summary>
    public bool Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return false;
        field = value;
        Version++;
        return true;
    }

    /// <summary>What shows it.</summary>
    public required Component Owner { get; init; }
    /// <summary>The label that shows it in the interface, whose size may depend on it.</summary>
    TextLabel? Label => Owner as TextLabel;

    /// <summary>Another host begins.</summary>
    internal static void Reset() => inArchives = 0;

    /// <summary>The text to lay out; nothing if archives show too much already.</summary>
    public string Take()
    {
        if (Owner is not { IsOn: true, Object.IsOfArchive: true }) return Text;
        // Count replaces the earlier share, so taking the text twice does not charge it twice.
        Count(Math.Min(Text.Length, Markup.LongestText));
        if (inArchives <= MostInArchives) return Text;
        // A refused text returns its share, so shorter ones may still fit: with 499,990 letters
        // counted, a text of 20 is refused, but one of 10 is shown.
        Count(0);
        return "";
    }

    void Count(int letters)
    {
        inArchives += letters - counted;
        counted = letters;
    }

    /// <summary>It is not shown any more. What an archive has written gives back its memory.</summary>
    public void Rest()
    {
        if (counted == 0) return;
        Count(0);
        (quads, edges, halos, quadCount, edgeCount, haloCount, laidOut) = ([], [], [], 0, 0, 0, -1);
        Layout.Clear();
    }

    /// <summary>Lays it out anew.</summary>
    public void Renew()
    {
        // No setting has changed, but the new number makes Refresh lay out and the Typesetter
        // parse again, which lets letters of newly found fonts in.
        Version++;
        if (Label.OrNull()?.Object.Transform is UiRect rect) Ui.Layout.Mark(rect);
    }

    public Vector2 Measure(float width) => Typesetter.Shared.Measure(this, width);

    public void Refresh(Rect area, Color color)
    {
        bool isNew = laidOut != Version || this.area != area;
        if (isNew)
        {
            Typesetter.Shared.Place(this, area, Layout);
            (laidOut, this.area, isBuilt) = (Version, area, false);
        }
        // Colours that a caller gave to single glyphs last until the next layout or change of the
        // text's colour, because this leaves before the loop overwrites them.
        if (!isNew && this.color == color) return;
        this.color = color;
        foreach (ref var glyph in Layout.Glyphs)
        {
            glyph.Color = glyph.HasOwnColor ? glyph.Own : color;
            // Alphas multiply, also for letters with their own colour: 0.5 from a tag in a text of
            // 0.5 gives 0.25.
            glyph.Color.A = glyph.Own.A * color.A;
        }
    }

    public void Draw(Painter painter, in Matrix3x2 place, Color tint, Ui.Outline? outline, Ui.Shadow? shadow)
    {
        if (Layout.GlyphCount == 0 || tint.A <= 0 || GlContext.Current == null) return;
        var view = place * painter.View;
        // Pixels per local unit. Near zero nothing could be seen, and Build divides by it.
        float scale = MathF.Sqrt(MathF.Abs(view.GetDeterminant()));
        if (scale < 1e-4f) return;
        Prepare(view, scale, outline?.Distance ?? 0, shadow?.Width ?? 0);
        GlyphPages.MarkDrawn(usedPages);
        Look(painter.Reach, view);
        // The shadow takes the widest shape there is: the soft halo, else the outline, else the
        // bare letters.
        var under = haloCount > 0 ? halos.AsSpan(0, haloCount) : edgeCount > 0 ? edges.AsSpan(0, edgeCount) : quads.AsSpan(0, quadCount);
        if (shadow != null)
        {
            // Snapped letters need a shadow a whole number of pixels away: 1.3 units at scale 2
            // are 2.6 pixels, rounded to 3, so 1.5 units.
            var by = isSnapped ? new Vector2(MathF.Round(shadow.Distance.X * scale), MathF.Round(shadow.Distance.Y * scale)) / scale
                : shadow.Distance;
            Draw(painter, Matrix3x2.CreateTranslation(by) * place, under, shadow.Color, tint.A);
        }
        if (outline != null) Draw(painter, place, edges.AsSpan(0, edgeCount), outline.Color, tint.A);
        var glyphs = Layout.Glyphs;
        var last = Color.Clear;
        uint packed = 0;
        foreach (ref readonly var quad in quads.AsSpan(0, quadCount))
        {
            if (quad.At.Y > seenTop || quad.At.Y + quad.At.Height < seenBottom) continue;
            ref readonly var glyph = ref glyphs[quad.Glyph];
            if (Shade != null)
            {
                DrawShaded(painter, place, quad, glyph.Color, tint);
                continue;
            }
            // Neighbours mostly share a colour, so it is packed only when it changes. The start
            // values belong together: a clear glyph packs to 0 and is skipped.
            if (glyph.Color != last) (last, packed) = (glyph.Color, (glyph.Color * tint).Packed);
            if (packed != 0) painter.Quad(place, quad.At, quad.Texture, quad.Uv, packed);
        }
    }

    void DrawShaded(Painter painter, in Matrix3x2 place, in Quad quad, Color color, Color tint)
    {
        var (at, uv) = (quad.At, quad.Uv);
        painter.Quads(place, [Corner(0, 0), Corner(1, 0), Corner(1, 1), Corner(0, 1)], quad.Texture);

        Vertex Corner(int right, int top)
        {
            var corner = new Vector2(at.X + right * at.Width, at.Y + top * at.Height);
            return new(corner.X, corner.Y, uv.X + right * uv.Width, uv.Y + top * uv.Height, (Shade!(corner, color) * tint).Packed);
        }
    }

    // Only lines inside the clip area are drawn: of a long text in a list that is a small part.
    void Look(Rect? reach, in Matrix3x2 view)
    {
        const float Spare = 16;     // pixels, for shadows outside the line
        (seenBottom, seenTop) = (float.NegativeInfinity, float.PositiveInfinity);
        // The limits hold for every x only if a point's height on the screen does not depend on
        // its x; a turned or flipped view therefore draws all lines.
        if (reach is not { } seen || view.M12 != 0 || view.M22 <= 0) return;
        // Solves y * M22 + M32 for y. With M22 = 2, M32 = 100 and a clip area from 0 to 1080, the
        // limits are -58 and 498.
        seenBottom = (seen.Y - Spare - view.M32) / view.M22;
        seenTop = (seen.Y + seen.Height + Spare - view.M32) / view.M22;
    }

    void Draw(Painter painter, in Matrix3x2 place, ReadOnlySpan<Quad> quads, Color color, float alpha)
    {
        var glyphs = Layout.Glyphs;
        float last = 0;
        uint packed = 0;
        foreach (ref readonly var quad in quads)
        {
            if (quad.At.Y > seenTop || quad.At.Y + quad.At.Height < seenBottom) continue;
            float own = glyphs[quad.Glyph].Color.A;
            if (own != last) (last, packed) = (own, (color with { A = color.A * alpha * own }).Packed);
            if (packed != 0) painter.Quad(place, quad.At, quad.Texture, quad.Uv, packed);
        }
    }

    // At rest, glyphs are aligned to whole pixels and cached in exactly their size. While the text moves they follow
    // smoothly, and while it is being scaled they use a few sizes that all such texts share.
    void Prepare(in Matrix3x2 view, float scale, float edge, float halo)
    {
        // The tolerance grows with the scale, so that rounding does not pass for turning or
        // scaling.
        float small = scale * 1e-4f;
        bool isUpright = MathF.Abs(view.M12) < small && MathF.Abs(view.M21) < small && view.M11 > 0 && view.M22 > 0;
        bool isFirst = lastView == default, isGrowing = !isFirst && MathF.Abs(scale - ScaleOf(lastView)) > small;
        // Rest is judged against the view of the last call, so the first call after a movement
        // ends snaps the letters again.
        bool isAtRest = isUpright && !isGrowing && (isFirst || IsNear(view, lastView));
        lastView = view;
        bool isSame = isBuilt && builtPages == GlyphPages.Version && (builtEdge, builtHalo, wasGrowing) == (edge, halo, isGrowing)
            && MathF.Abs(scale - ScaleOf(builtView)) <= small;
        // Unsnapped quads survive any shift of the view, since they are local. Snapped ones fit
        // the pixels only where they were built.
        if (isSame && isSnapped == isAtRest && (!isAtRest || IsNear(view, builtView))) return;
        (isBuilt, builtEdge, builtHalo, wasGrowing, isSnapped, builtView, usedPages) = (true, edge, halo, isGrowing, isAtRest, view, 0);
        Build(ref quads, out quadCount, view, scale, 0, isGrowing);
        if (edge > 0) Build(ref edges, out edgeCount, view, scale, edge, isGrowing);
        else edgeCount = 0;
        if (halo > 0) Build(ref halos, out haloCount, view, scale, halo, isGrowing, true);
        else haloCount = 0;
        // Read after the builds, so that a version changed while they fetch pictures does not
        // force another build next time.
        builtPages = GlyphPages.Version;
    }

    // Far from the origin, rounding errors change positions by some hundredths of a pixel when the camera moves.
    static bool IsNear(in Matrix3x2 a, in Matrix3x2 b) => Vector2.DistanceSquared(a.Translation, b.Translation) < 0.05f * 0.05f;

    static float ScaleOf(in Matrix3x2 view) => MathF.Sqrt(MathF.Abs(view.GetDeterminant()));

    void Build(ref Quad[] into, out int count, in Matrix3x2 view, float scale, float edge, bool isGrowing, bool isSoft = false)
    {
        count = 0;
        var glyphs = Layout.Glyphs;
        if (into.Length < glyphs.Length) into = new Quad[glyphs.Length + 4];
        // The first glyph of the strike line that is still open, or -1. Spaces pass through this
        // test before they are skipped below, so the line runs on across them.
        int struck = -1;
        for (int i = 0; i < glyphs.Length; i++)
        {
            ref readonly var glyph = ref glyphs[i];
            if (struck >= 0 && !Continues(glyphs[struck], glyph)) Strike(ref into, ref count, struck, i - 1, edge);
            if (!glyph.IsStruck) struck = -1;
            else if (struck < 0 || !Continues(glyphs[struck], glyph)) struck = i;
            if (glyph.Id == TextGlyph.Nothing) continue;
            float pixels = glyph.Size * scale;
            // Sizes are in quarter pixels: 22.6 pixels become 90, which is 22.5, and share, about
            // 1.004, stretches the picture by the rest.
            int size = isGrowing || pixels > GlyphPages.LargestPicture ? GlyphPages.StepFor(pixels) * 4
                : Math.Max(4, (int)MathF.Round(pixels * 4));
            float share = pixels / (size / 4f);
            int thick = edge > 0 ? Math.Clamp((int)MathF.Round(edge * scale / share * 4), 1, 255) : 0;
            var origin = glyph.Origin;
            int shift = 0;
            if (isSnapped)
            {
                var at = Vector2.Transform(origin, view);
                // The place is rounded to quarter pixels and split: 10.3 gives 41 quarters, so
                // whole pixel 10 and a picture shifted by 1 quarter.
                float quarters = MathF.Round(at.X * 4), whole = MathF.Floor(quarters / 4);
                shift = (int)(quarters - whole * 4);
                // Back to local units. Dividing by the two scales is enough, as only upright views
                // are snapped.
                origin = (new Vector2(whole, MathF.Round(at.Y)) - view.Translation) / new Vector2(view.M11, view.M22);
            }
            var picture = GlyphPages.Get(glyph, size, shift, thick, isSoft);
            if (picture.Texture == null) continue;
            usedPages |= 1u << picture.Page;
            // Local units for each pixel of the picture.
            float unit = share / scale;
            Add(ref into, ref count, new()
            {
                At = new(origin.X + picture.At.X * unit, origin.Y + picture.At.Y * unit, picture.At.Width * unit, picture.At.Height * unit),
                Uv = picture.Uv,
                Texture = picture.Texture,
                Glyph = i,
            });
        }
        if (struck >= 0) Strike(ref into, ref count, struck, glyphs.Length - 1, edge);
    }

    /// <summary>
    /// A strike line ends where the line, the size or the tag colour changes, because one quad has
    /// one height and one colour.
    /// </summary>
    static bool Continues(in TextGlyph first, in TextGlyph next) =>
        next.IsStruck && next.Box.Y == first.Box.Y && next.Size == first.Size && next.Own == first.Own;

    static void Add(ref Quad[] into, ref int count, in Quad quad)
    {
        // Build leaves room for one quad per glyph; strike lines can exceed that.
        if (count == into.Length) Array.Resize(ref into, count * 2);
        into[count++] = quad;
    }

    void Strike(ref Quad[] into, ref int count, int first, int last, float edge)
    {
        var from = Layout.GlyphList[first];
        var to = Layout.GlyphList[last].Box;
        // The texture is borrowed from the quad before, so without one no line can be drawn.
        if (count == 0) return;
        float high = from.Font.StrikeWidth * from.Size, y = from.Origin.Y + from.Font.StrikePlace * from.Size;
        // In text that runs backwards the first glyph is the right one, hence the smallest and
        // largest edge of both.
        float left = Math.Min(from.Box.X, to.X), right = Math.Max(from.Box.X + from.Box.Width, to.X + to.Width);
        Add(ref into, ref count, into[count - 1] with
        {
            At = new(left - edge, y - high / 2 - edge, right - left + 2 * edge, high + 2 * edge),
            Uv = GlyphPage.White,
            Glyph = first,
        });
    }
}
