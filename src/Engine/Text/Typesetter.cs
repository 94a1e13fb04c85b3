/*
 * Turns the markup of a text into lines and placed glyphs. Read parses a block into items whose
 * advances are in ems, so Break can try many font sizes on them without parsing again. Measure
 * adds up the lines that Break made; Place first finds the size, then breaks, shortens and emits
 * into a TextLayout. The steps hand over their results in shared fields: items, faces and lines
 * belong to the last block read and the last size tried, so the order of Read, Break, Shorten and
 * Emit must be kept, and two texts cannot be worked on at once.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Everglow.Engine.Core;

namespace Everglow.Engine.Text;

/// <summary>Breaks texts into lines and positions their glyphs.</summary>
/// <remarks>All texts share one instance, which caches the text it parsed last.</remarks>
sealed class Typesetter
{
    const float Slack = 0.05f;      // tolerance for rounding errors before a word moves to the next line
    const float Overhang = 0.1f;    // share of a line's height that may extend below the rectangle
    const int MostMarks = 4;        // over one letter: more than any language needs would cover the lines above
    const float Largest = 5;        // times the label's own size: no tag in a text from elsewhere may fill the screen

    /// <summary>
    /// Seam is a place to break without width, Gap moves on by a distance, and Place jumps to a
    /// position measured from the line's left edge.
    /// </summary>
    enum Kind : byte { Letter, Space, Break, Seam, Gap, Place }

    struct Item
    {
        public Font Font;
        /// <summary>
        /// In ems, to be multiplied by the size of the style's face; X and Y shift the glyph from
        /// its place without moving the next one.
        /// </summary>
        public float Advance, X, Y;
        /// <summary>
        /// The range of source characters it stands for, tags counted.
        /// </summary>
        public int Source, End;
        /// <summary>
        /// An index into both markup.Styles and faces.
        /// </summary>
        public ushort Style;
        public int Rune;    // 0 where kerning does not apply
        public Length Move;
        public CharacterDirection Direction;
        public ushort Glyph;
        public Kind Kind;
        public bool MayBreakAfter;
    }

    /// <summary>
    /// The font of one style. Read sets Font and Look, but Size only becomes valid in Break, which
    /// overwrites it for every size tried.
    /// </summary>
    struct Face
    {
        public Font Font;
        public GlyphLook Look;
        public float Size;
    }

    struct Line
    {
        /// <summary>
        /// Indices of items: the line's letters end before To, and the next line begins at Next.
        /// Between the two lie the blanks or the line break at its end.
        /// </summary>
        public int From, To, Next;
        /// <summary>
        /// Width is measured from the line's left edge to its last letter, so it includes the
        /// indent in Start but no blanks at the end.
        /// </summary>
        public float Start, Width, Above, Below;
        public bool HasDots;
    }

    public static Typesetter Shared { get; } = new();

    readonly Markup markup = new();
    readonly List<Item> items = [];
    readonly List<Line> lines = [];
    readonly Directions directions = new();
    readonly List<int> word = [], wordPlaces = [], order = [];
    readonly List<float> turned = [];
    readonly List<ShapedGlyph> shaped = [];
    Face[] faces = new Face[4];
    /// <summary>
    /// The block and version that items belong to. A block that changes without raising its version
    /// would be laid out from old items.
    /// </summary>
    TextBlock? read;
    int readVersion;
    /// <summary>
    /// Set by Break when a letter did not fit and the line had no better place to break, or when
    /// one letter alone is too wide. Fits rejects such sizes.
    /// </summary>
    bool isWordSplit;

    /// <summary>The size of the text if no line may be wider.</summary>
    public Vector2 Measure(TextBlock block, float width)
    {
        Read(block);
        // With auto size, a text asks for the room it needs at its largest size.
        Break(block, width, block.AutoSize.Y > 0 ? block.AutoSize.Y : block.Size);
        int count = block.MaxLines > 0 ? Math.Min(block.MaxLines, lines.Count) : lines.Count;
        var size = Vector2.Zero;
        for (int i = 0; i < count; i++) size = new(Math.Max(size.X, lines[i].Width), size.Y + lines[i].Above + lines[i].Below);
        return size;
    }

    public void Place(TextBlock block, Rect area, TextLayout into)
    {
        Read(block);
        float size = block.AutoSize.Y > 0 ? LargestFit(block, area) : block.Size;
        // Needed even after LargestFit, whose last trial may have been a size that did not fit.
        Break(block, area.Width, size);
        into.FontSize = size;
        into.Links.Clear();
        into.Links.AddRange(markup.Links);
        into.IsCut = Shorten(block, area);
        Emit(block, area, into);
    }

    void Read(TextBlock block)
    {
        if (read == block && readVersion == block.Version) return;
        (read, readVersion) = (block, block.Version);
        markup.Read(block.Take(), block.Rich);
        if (faces.Length < markup.Styles.Count) faces = new Face[markup.Styles.Count * 2];
        var font = block.Font ?? Font.Default;
        // Faces and directions must be ready before the items are added, because Add takes fonts
        // and directions from them.
        for (int i = 0; i < markup.Styles.Count; i++) faces[i] = FaceOf(font, markup.Styles[i]);
        directions.Read(markup);
        items.Clear();
        for (int at = 0; at < markup.Characters.Count;) at = Add(at);
        Pair();
    }

    static Face FaceOf(Font font, in TextStyle style)
    {
        var look = GlyphLook.Plain;
        if (style.IsBold)
        {
            if (font.Bold is { } bold) font = bold;
            else look |= GlyphLook.Bold;
        }
        if (style.IsItalic)
        {
            // Bold goes first: a bold italic takes the real bold font if there is one and is
            // slanted by simulation.
            if (!style.IsBold && font.Italic is { } italic) font = italic;
            else look |= GlyphLook.Slanted;
        }
        return new() { Font = font, Look = look };
    }

    /// <summary>
    /// Adds the item or items that begin at a character and returns the index of the next one to
    /// add.
    /// </summary>
    int Add(int at)
    {
        var letter = markup.Characters[at];
        var font = faces[letter.Style].Font;
        var item = new Item
        {
            Font = font,
            Source = letter.Source,
            End = letter.Source + letter.Length,
            Style = (ushort)letter.Style,
            Glyph = TextGlyph.Nothing,
            Move = letter.Move,
        };
        if (markup.IsMixed) item.Direction = directions[at];
        switch (letter.Rune)
        {
            case Markup.Gap:
                item.Kind = Kind.Gap;
                break;
            case Markup.Place:
                item.Kind = Kind.Place;
                break;
            case '\n' or '\v' or 0x2028 or 0x2029:
                item.Kind = Kind.Break;
                break;
            case 0x200b:
                item.Kind = Kind.Seam;
                break;
            // Unseen characters get no item, so they take no room and no caret stops at them.
            case var unseen when Unseen.Is(unseen):
                return at + 1;
            case ' ' or '\t' or >= 0x2000 and <= 0x200a or 0x3000:
                item.Kind = Kind.Space;
                item.Advance = letter.Rune == '\t' ? 4 * font.Get(' ').Advance : font.Get(letter.Rune).Advance;
                break;
            default:
                int next = at + 1 < markup.Characters.Count ? markup.Characters[at + 1].Rune : 0;
                // The next letter counts too, because a mark must be shaped together with the
                // letter before it.
                if (Shaper.Needs(letter.Rune) || Shaper.Needs(next)) return AddWord(at);
                var glyph = font.Get(item.Direction.RunsBack ? Directions.Mirror(letter.Rune) : letter.Rune);
                (item.Font, item.Glyph, item.Advance) = (glyph.Font, glyph.Id, glyph.Advance);
                // Registers the text to be laid out again once the search for the letter has
                // ended; until then its glyph draws nothing.
                if (glyph.Id == SystemFonts.Awaited) SystemFonts.Await(read!);
                else if (glyph.Id != Font.Box && letter.Rune is < '0' or > '9') item.Rune = letter.Rune;
                item.MayBreakAfter = letter.Rune is '-' or 0x2010 or 0x2013 or 0x2014 && BreaksAfterDash(at)
                    || WideLetters.MayPart(letter.Rune, next);
                break;
        }
        items.Add(item);
        return at + 1;
    }

    /// <summary>
    /// Breaks "well-known" after the dash, but neither "-5" at the start or after a space, nor
    /// "3-4", where a digit follows.
    /// </summary>
    bool BreaksAfterDash(int at) =>
        at > 0 && at + 1 < markup.Characters.Count && markup.Characters[at - 1].Rune > ' '
            && !char.IsAsciiDigit((char)markup.Characters[at + 1].Rune);

    // Adds the rest of a word that needs shaping, as far as one font has its letters and they run in one direction.
    int AddWord(int at)
    {
        var first = markup.Characters[at];
        var direction = directions[at];
        var face = faces[first.Style].Font;
        var known = face.Get(first.Rune);
        // A letter without a glyph cannot be shaped, so it becomes an item of its own.
        if (known.Id is Font.Box or SystemFonts.Awaited)
        {
            if (known.Id == SystemFonts.Awaited) SystemFonts.Await(read!);
            items.Add(new() { Font = known.Font, Source = first.Source, End = first.Source + first.Length, Style = (ushort)first.Style,
                Glyph = known.Id, Advance = known.Advance, Direction = direction });
            return at + 1;
        }
        word.Clear();
        wordPlaces.Clear();
        int end = at, marks = 0;
        for (; end < markup.Characters.Count; end++)
        {
            var letter = markup.Characters[end];
            if (letter.Rune <= ' ' || letter.Style != first.Style || letter.Rune == 0x200b || directions[end] != direction) break;
            marks = Shaper.IsMark(letter.Rune) ? marks + 1 : 0;
            // Surplus marks are passed over, yet end moves on, so they are not read again: of six
            // marks over a letter, four are shaped.
            if (marks > MostMarks) continue;
            // Marks and joiners belong to the letter before them.
            if (end > at && marks == 0 && letter.Rune is not (0x200c or 0x200d)
                && (face.Get(letter.Rune) is var other && (other.Font != known.Font || other.Id is Font.Box or SystemFonts.Awaited))) break;
            word.Add(letter.Rune);
            // The shaper names letters by their index in word. Since marks may have been left out,
            // this list leads back to the index in markup.
            wordPlaces.Add(end);
        }
        shaped.Clear();
        known.Font.Shaper!.Word(CollectionsMarshal.AsSpan(word), direction.RunsBack, shaped);
        foreach (var glyph in shaped)
        {
            if (glyph.Id == 0) continue;        // a mark that this font lacks
            var letter = markup.Characters[wordPlaces[glyph.Character]];
            items.Add(new() { Font = known.Font, Source = letter.Source, End = letter.Source + letter.Length, Style = (ushort)first.Style,
                Glyph = glyph.Id, Advance = glyph.Advance, X = glyph.X, Y = glyph.Y, Direction = direction });
        }
        return end;
    }

    // Kerning. Digits keep their width, so that counting numbers do not wobble.
    void Pair()
    {
        var all = CollectionsMarshal.AsSpan(items);
        // Runs once for each parse, right after the items are made; a second run would add the
        // kerning twice.
        for (int i = 0; i + 1 < all.Length; i++)
        {
            ref var item = ref all[i];
            ref readonly var next = ref all[i + 1];
            if (item.Rune == 0 || next.Rune == 0 || item.Font != next.Font || item.Font.Shaper == null) continue;
            item.Advance += item.Font.Shaper.Pair(item.Rune, next.Rune);
        }
    }

    // The largest font size, in steps of half a unit, at which everything fits.
    float LargestFit(TextBlock block, Rect area)
    {
        // Counts half units above the smallest size: 10 to 20 gives 0 to 20, and the first trial
        // is step 10, size 15. If the largest is below the smallest, there is only step 0.
        int low = 0, high = Math.Max(0, (int)MathF.Floor((block.AutoSize.Y - block.AutoSize.X) * 2));
        while (low < high)
        {
            // Rounded up, or low = 3 and high = 4 would try 3 for ever.
            int middle = (low + high + 1) / 2;
            if (Fits(block, area, block.AutoSize.X + middle / 2f)) low = middle;
            else high = middle - 1;
        }
        // Step 0 is never tried, so the smallest size is returned even if the text does not fit;
        // Shorten then deals with it.
        return block.AutoSize.X + low / 2f;
    }

    bool Fits(TextBlock block, Rect area, float size)
    {
        Break(block, area.Width, size);
        if (isWordSplit || block.MaxLines > 0 && lines.Count > block.MaxLines) return false;
        float height = 0;
        foreach (var line in lines)
        {
            if (line.Width > area.Width + Slack) return false;
            height += line.Above + line.Below;
        }
        // The last line may hang out a little: three lines of 20 fit a height of 59, as 60 is less
        // than 59 + 2.
        return lines.Count == 0 || height <= area.Height + Overhang * (lines[^1].Above + lines[^1].Below);
    }

    void Break(TextBlock block, float width, float size)
    {
        size = Math.Max(size, 0);
        for (int i = 0; i < markup.Styles.Count; i++) faces[i].Size = Math.Clamp(markup.Styles[i].Size.In(size, size), 0, Largest * size);
        lines.Clear();
        isWordSplit = false;
        if (items.Count == 0) return;
        // Without wrapping or a width only line breaks end a line.
        float room = block.Wrap && width > 0 ? width + Slack : float.PositiveInfinity;
        bool isParagraph = true;
        for (int at = 0; ;)
        {
            var line = NextLine(at, room, width, isParagraph);
            lines.Add(line);
            // Reached when the text ends with a line break: one more round adds an empty line, so
            // that a caret can stand there.
            if (at == items.Count) return;
            at = line.Next;
            isParagraph = items[at - 1].Kind == Kind.Break;
            if (at == items.Count && !isParagraph) return;
        }
    }

    Line NextLine(int from, float room, float width, bool isParagraph)
    {
        var all = CollectionsMarshal.AsSpan(items);
        // The empty line at the end has no item, so it takes the style of the line break before
        // it.
        int firstStyle = from < all.Length ? all[from].Style : all[from - 1].Style;
        ref readonly var style = ref CollectionsMarshal.AsSpan(markup.Styles)[firstStyle];
        // An unlimited width counts as 0 for lengths that depend on it, as an infinite indent
        // would spoil every position.
        float whole = float.IsFinite(width) ? width : 0, em = faces[firstStyle].Size;
        float x = style.Indent.In(em, whole) + (isParagraph ? style.LineIndent.In(em, whole) : 0);
        var line = new Line { From = from, To = from, Start = x, Width = x };
        // The last place where the line may break, -1 for none. atSeam is the whole line as it was
        // there, so going back also restores its width and height.
        int seam = -1;
        bool hasLetter = false;
        Line atSeam = default;
        int i = from;
        for (; i < all.Length; i++)
        {
            ref readonly var item = ref all[i];
            em = faces[item.Style].Size;
            if (item.Kind == Kind.Break)
            {
                Reach(ref line, item.Style);
                line.Next = i + 1;
                return line;
            }
            switch (item.Kind)
            {
                case Kind.Letter:
                    float end = x + item.Advance * em;
                    // For letters of 10, a space of 5 and a width of 30, "ab cd" reaches 20 after
                    // b and 35 with c. The line returns to the seam: width 20, To 2, Next 3.
                    if (end > room && hasLetter)
                    {
                        if (seam >= 0)
                        {
                            atSeam.Next = seam;
                            return atSeam;
                        }
                        isWordSplit = true;
                        line.Next = i;
                        return line;
                    }
                    // The first letter is taken even if it is too wide; otherwise the line would
                    // hold nothing and the loop in Break would not advance.
                    isWordSplit |= end > room;
                    hasLetter = true;
                    x = line.Width = end;
                    line.To = i + 1;
                    Reach(ref line, item.Style);
                    if (item.MayBreakAfter) (seam, atSeam) = (i + 1, line);
                    break;
                case Kind.Space:
                    // Only x moves on. Width and To wait for the next letter, so spaces at the end
                    // neither widen the line nor force a break.
                    x += item.Advance * em;
                    Reach(ref line, item.Style);
                    (seam, atSeam) = (i + 1, line);
                    break;
                case Kind.Seam:
                    (seam, atSeam) = (i + 1, line);
                    break;
                case Kind.Gap:
                    x += item.Move.In(em, em);
                    break;
                case Kind.Place:
                    x = item.Move.In(em, whole);
                    break;
            }
        }
        // A line without letters or spaces still gets the height of its first style.
        if (line.Above == 0) Reach(ref line, firstStyle);
        line.Next = all.Length;
        return line;
    }

    /// <summary>
    /// Raises the line to hold the tallest font of its items, above and below the baseline apart.
    /// </summary>
    void Reach(ref Line line, int style)
    {
        ref readonly var face = ref faces[style];
        line.Above = Math.Max(line.Above, face.Font.Above * face.Size);
        line.Below = Math.Max(line.Below, face.Font.Below * face.Size);
    }

    /// <summary>Cuts off what does not fit; returns whether anything was cut.</summary>
    bool Shorten(TextBlock block, Rect area)
    {
        int keep = block.MaxLines > 0 ? Math.Min(block.MaxLines, lines.Count) : lines.Count;
        if (block.Overflow != Overflow.Show && area.Height > 0)
        {
            float height = 0;
            for (int i = 0; i < keep; i++)
            {
                height += lines[i].Above + lines[i].Below;
                // Lowering keep ends the loop. The first line stays however low the rectangle is.
                if (i > 0 && height > area.Height + Overhang * (lines[i].Above + lines[i].Below)) keep = i;
            }
        }
        bool lacksLines = keep < lines.Count, isCut = lacksLines;
        if (lacksLines) lines.RemoveRange(keep, lines.Count - keep);
        if (block.Overflow == Overflow.Show || area.Width <= 0) return isCut;
        var all = CollectionsMarshal.AsSpan(lines);
        for (int i = 0; i < all.Length; i++)
        {
            bool isWide = all[i].Width > area.Width + Slack;
            // When lines are missing, the last one left is cut even if it is narrow, so that it
            // can get its dots.
            if (!isWide && !(lacksLines && i == all.Length - 1)) continue;
            isCut |= isWide;
            Cut(ref all[i], area.Width + Slack, block.Overflow == Overflow.Ellipsis);
        }
        return isCut;
    }

    void Cut(ref Line line, float width, bool dots)
    {
        float x = line.Start;
        int to = line.From;
        line.Width = x;
        for (int i = line.From; i < line.To; i++)
        {
            var item = items[i];
            float em = faces[item.Style].Size;
            if (item.Kind == Kind.Gap) x += item.Move.In(em, em);
            else if (item.Kind == Kind.Place) x = item.Move.In(em, width);
            else x += item.Advance * em;
            // Each letter must leave room for the dots behind it: with 10 for each letter and for
            // the dots, a width of 50 keeps four letters.
            if (x + (dots ? Dots(item.Style).Advance * em : 0) > width) break;
            // Spaces and gaps are kept only if a letter follows, so the dots stand right after a
            // letter.
            if (item.Kind != Kind.Letter) continue;
            (to, line.Width) = (i + 1, x);
        }
        // Next moves back as well, or Emit would still put out the items that were cut off.
        line.To = line.Next = to;
        line.HasDots = dots;
        if (dots) line.Width += Dots(StyleAtEnd(line)).Advance * faces[StyleAtEnd(line)].Size;
    }

    FontGlyph Dots(int style) => faces[style].Font.Get('…');

    /// <summary>
    /// The style of the last letter kept. The limits cover a line of which nothing is left and the
    /// empty line after a final line break.
    /// </summary>
    int StyleAtEnd(in Line line) => items[Math.Min(Math.Max(line.To - 1, line.From), items.Count - 1)].Style;

    void Emit(TextBlock block, Rect area, TextLayout into)
    {
        if (into.LineList.Length < lines.Count) into.LineList = new TextLine[Math.Max(lines.Count, into.LineList.Length * 2)];
        // At most one glyph for each item, and one more for the dots of each line.
        int most = items.Count + lines.Count;
        if (into.GlyphList.Length < most) into.GlyphList = new TextGlyph[Math.Max(most, into.GlyphList.Length * 2)];
        float height = 0;
        foreach (var line in lines) height += line.Above + line.Below;
        // Y grows upwards, so the lines go down from the upper edge. A centred text that is too
        // high sticks out equally on both sides.
        float top = area.Y + area.Height, across = 0;
        if (block.Align is Align.Left or Align.Center or Align.Right) top -= (area.Height - height) / 2;
        else if (block.Align is Align.BottomLeft or Align.Bottom or Align.BottomRight) top = area.Y + height;
        if (block.Align is Align.Center or Align.Top or Align.Bottom) across = 0.5f;
        else if (block.Align is Align.Right or Align.TopRight or Align.BottomRight) across = 1;

        int count = 0;
        bool isMixed = markup.IsMixed;
        for (int at = 0; at < lines.Count; at++)
        {
            var line = lines[at];
            // Spare width is shared out by across: a line of 40 in a width of 100 begins at 0, 30
            // or 60.
            float left = area.X + (area.Width - line.Width) * across, x = left + line.Start, baseline = top - line.Above,
                bottom = baseline - line.Below;
            // Blanks after the last letter get glyphs too, which gives a caret places to stand.
            int first = count, stop = Math.Max(line.To, line.Next);
            // A line begins where the item before it ended, so tags in between count to this line;
            // the first begins at 0.
            int end = line.From == 0 ? 0 : items[line.From - 1].End;
            int source = end;
            if (isMixed) x = Turn(line, stop, left, area.Width);
            float behind = x;
            for (int i = line.From; i < stop; i++)
            {
                var item = items[i];
                float em = faces[item.Style].Size;
                if (isMixed) x = turned[i - line.From];
                if (item.Kind == Kind.Gap) x += item.Move.In(em, em);
                else if (item.Kind == Kind.Place) x = left + item.Move.In(em, area.Width);
                else if (item.Kind is Kind.Letter or Kind.Space)
                {
                    Put(ref into.GlyphList[count++], item, x, baseline, new(x, bottom, item.Advance * em, line.Above + line.Below));
                    x += item.Advance * em;
                }
                // A line break, or the space at which the line was broken, lies outside the line's
                // End. A space at the end of the whole text lies inside.
                if (item.Kind == Kind.Break || item.Kind == Kind.Space && i == stop - 1 && line.Next < items.Count) continue;
                end = item.End;
            }
            if (line.HasDots)
            {
                if (isMixed) x = behind;
                int style = StyleAtEnd(line);
                var dots = Dots(style);
                var item = new Item
                {
                    Font = dots.Font, Glyph = dots.Id, Style = (ushort)style, Advance = dots.Advance, Source = end, End = end,
                };
                Put(ref into.GlyphList[count++], item, x, baseline,
                    new(x, bottom, dots.Advance * faces[style].Size, line.Above + line.Below));
            }
            into.LineList[at] = new(source, end, baseline, new(left, bottom, line.Width, line.Above + line.Below), first, count - first);
            top = bottom;
        }
        into.LineCount = lines.Count;
        into.GlyphCount = count;
        (into.IsMixed, into.RunsBack) = (markup.IsMixed, directions.RunsBack);
    }

    /// <summary>Finds the place of each item in a line of which parts run from right to left; returns that of the dots.</summary>
    float Turn(in Line line, int stop, float left, float width)
    {
        order.Clear();
        turned.Clear();
        for (int i = line.From; i < stop; i++) order.Add(i);
        turned.AddRange(Enumerable.Repeat(0f, order.Count));
        // The inner level must be turned first. Letters A B at level 1 and digits 1 2 at level 2
        // become A B 2 1, then 1 2 B A: the letters run backwards and the number still reads
        // forwards.
        TurnParts(line, 2);
        TurnParts(line, 1);
        float x = left + line.Start, dots = line.HasDots ? Dots(StyleAtEnd(line)).Advance * faces[StyleAtEnd(line)].Size : 0;
        // If the last letter kept runs backwards, its end is on the left, so the dots go there and
        // everything else moves right by their width.
        bool isCutLeft = line.HasDots && line.To > line.From && items[line.To - 1].Direction.RunsBack;
        if (isCutLeft) x += dots;
        foreach (int i in order)
        {
            var item = items[i];
            float em = faces[item.Style].Size;
            // Stored by the place in the source order, because Emit goes through the items in that
            // order and not in the visible one.
            turned[i - line.From] = x;
            if (item.Kind == Kind.Place) x = left + item.Move.In(em, width);
            else x += item.Kind == Kind.Gap ? item.Move.In(em, em) : item.Advance * em;
        }
        return isCutLeft ? left + line.Start : x;
    }

    /// <summary>
    /// Reverses each unbroken run of items that have at least this level and belong to the same
    /// stretch.
    /// </summary>
    void TurnParts(in Line line, int level)
    {
        for (int from = 0; from < order.Count; from++)
        {
            int to = from, stretch = items[order[from]].Direction.Stretch;
            while (to < order.Count && LevelOf(line, order[to]) >= level && items[order[to]].Direction.Stretch == stretch) to++;
            if (to == from) continue;
            order.Reverse(from, to - from);
            from = to - 1;
        }
    }

    // A blank at which a line has been broken stays outside, on the right.
    int LevelOf(in Line line, int item) => item >= line.To && line.Next < items.Count ? 0 : items[item].Direction.Level;

    void Put(ref TextGlyph glyph, in Item item, float x, float baseline, Rect box)
    {
        ref readonly var style = ref CollectionsMarshal.AsSpan(markup.Styles)[item.Style];
        ref readonly var face = ref faces[item.Style];
        // Color stays unset here; TextBlock.Refresh fills it from Own and the text's colour after
        // each layout.
        glyph = new()
        {
            Own = style.Color with { A = style.Alpha },
            HasOwnColor = style.HasColor,
            Box = box,
            Source = item.Source,
            Font = item.Font,
            Origin = new(x + item.X * face.Size, baseline + item.Y * face.Size + style.Rise.In(face.Size, face.Size)),
            Size = face.Size,
            Link = style.Link,
            Id = item.Glyph,
            Look = item.Font.IsOfSystem && face.Font.IsHeavy ? face.Look | GlyphLook.Bold : face.Look,
            IsStruck = style.IsStruck,
            RunsBack = item.Direction.RunsBack,
        };
    }
}
