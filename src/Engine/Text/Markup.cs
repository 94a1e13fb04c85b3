/*
 * Splits a text into characters that each carry an index into Styles, while tags change the style
 * or add jumps. Read walks through the source and offers each '<' to TryTag; what is not a valid
 * tag stays visible as text. Open and Close keep one stack for each kind of tag, and Restyle
 * builds the current style anew from the tops of those stacks. The result lists are cleared and
 * refilled by each Read, so they hold only the latest text.
 */
using System.Text;
using Everglow.Engine.Core;

namespace Everglow.Engine.Text;

/// <summary>Parses a text with tags into characters, each with its style.</summary>
sealed class Markup
{
    /// <summary>
    /// Negative, so that these jumps cannot be mistaken for a code point; their distance is in
    /// Move.
    /// </summary>
    public const int Gap = -1, Place = -2;
    public const int LongestText = 50_000;          // nobody reads more in one place, and servers may send texts of any length
    const int LongestTag = 256;

    /// <summary>
    /// The values index the array of stacks, so they must count up from 0 without gaps.
    /// </summary>
    enum Tag { Bold, Italic, Strike, Color, Alpha, Size, Rise, Place, Gap, Indent, LineIndent, Link, Literal }

    static readonly Dictionary<string, Tag> Tags = new(StringComparer.OrdinalIgnoreCase)
    {
        ["b"] = Tag.Bold, ["i"] = Tag.Italic, ["s"] = Tag.Strike, ["color"] = Tag.Color, ["alpha"] = Tag.Alpha, ["size"] = Tag.Size,
        ["voffset"] = Tag.Rise, ["pos"] = Tag.Place, ["space"] = Tag.Gap, ["indent"] = Tag.Indent, ["line-indent"] = Tag.LineIndent,
        ["link"] = Tag.Link, ["noparse"] = Tag.Literal,
    };
    /// <summary>
    /// Looks names up by span, without creating a string for each tag.
    /// </summary>
    static readonly Dictionary<string, Tag>.AlternateLookup<ReadOnlySpan<char>> Names = Tags.GetAlternateLookup<ReadOnlySpan<char>>();

    /// <summary>The value of an open tag. An invalid value leaves that of the tag around it.</summary>
    readonly record struct OpenTag(int Number, Length Length, Color Color, int Link);

    /// <summary>The open tags of each kind: only the innermost of a kind applies.</summary>
    readonly Stack<OpenTag>[] open = [.. Enum.GetValues<Tag>().Select(_ => new Stack<OpenTag>())];
    /// <summary>
    /// Numbers the valid tags in the order they open, from 1; 0 means no value.
    /// </summary>
    int opened;
    bool isLiteral;

    public List<MarkedCharacter> Characters { get; } = [];
    public List<TextStyle> Styles { get; } = [];
    public List<string> Links { get; } = [];
    /// <summary>Whether a part of the text runs from right to left.</summary>
    public bool IsMixed { get; private set; }

    public void Read(string text, bool rich)
    {
        Characters.Clear();
        Styles.Clear();
        Links.Clear();
        foreach (var tags in open) tags.Clear();
        (opened, isLiteral, IsMixed) = (0, false, false);
        Styles.Add(TextStyle.Plain);
        for (int at = 0, end = Math.Min(text.Length, LongestText); at < end;)
        {
            char letter = text[at];
            if (rich && letter == '<' && TryTag(text, at, out int length))
            {
                at += length;
                continue;
            }
            int size = 1, rune = letter;
            // A valid pair becomes one character of size 2, even across the length limit; a lone
            // surrogate becomes U+FFFD.
            if (char.IsSurrogate(letter))
                rune = Rune.DecodeFromUtf16(text.AsSpan(at), out var whole, out size) == System.Buffers.OperationStatus.Done
                    ? whole.Value : 0xfffd;
            // The comparison spares most Latin text the lookup.
            if (rune >= 0x590) IsMixed |= Directions.IsRightToLeft(rune);
            Characters.Add(new(at, size, rune, Styles.Count - 1, default));
            at += size;
        }
    }

    bool TryTag(string text, int at, out int length)
    {
        length = 0;
        // The closing '>' must come within this window, or the '<' is plain text.
        var rest = text.AsSpan(at + 1, Math.Min(LongestTag, text.Length - at - 1));
        int end = rest.IndexOfAny('>', '<', '\n');
        if (end < 0 || rest[end] != '>') return false;
        // Counts both brackets: in "<b>" the '>' is at 1 of the rest, so the length is 3.
        length = end + 2;
        var inner = rest[..end].Trim();
        if (inner.StartsWith("/"))
        {
            // Inside noparse only its own closing tag counts; all others are shown as written.
            if (!Names.TryGetValue(inner[1..].Trim(), out var closed) || isLiteral && closed != Tag.Literal) return false;
            if (closed == Tag.Literal) isLiteral = false;
            else Close(closed);
            return true;
        }
        if (isLiteral) return false;
        int equals = inner.IndexOf('=');
        if (!Names.TryGetValue(equals < 0 ? inner : inner[..equals].TrimEnd(), out var tag)) return false;
        // Tags with a value need '=' and the others must not have it, so "<color>" and "<b=1>"
        // remain text.
        if (equals < 0 != tag is Tag.Bold or Tag.Italic or Tag.Strike or Tag.Literal) return false;
        Open(tag, equals < 0 ? default : inner[(equals + 1)..].Trim().Trim('"').Trim('\''), at, length);
        return true;
    }

    // An invalid value changes nothing, but the closing tag must still match.
    void Open(Tag tag, ReadOnlySpan<char> value, int at, int length)
    {
        var size = default(Length);
        var color = default(Color);
        int link = -1;
        bool hasValue = true;
        switch (tag)
        {
            case Tag.Literal:
                isLiteral = true;
                return;
            case Tag.Color:
                hasValue = Color.TryParse(value, out color);
                break;
            case Tag.Alpha:
                hasValue = byte.TryParse(value.TrimStart('#'), System.Globalization.NumberStyles.AllowHexSpecifier, null, out byte alpha);
                color = new(1, 1, 1, alpha / 255f);
                break;
            case Tag.Link:
                // Taken before the link is added, so it is the index of the new entry.
                link = Links.Count;
                Links.Add(value.ToString());
                break;
            case Tag.Bold or Tag.Italic or Tag.Strike:
                break;
            default:
                hasValue = Length.TryParse(value, out size);
                break;
        }
        if (tag is Tag.Gap or Tag.Place)
        {
            // Jumps have no closing tag and therefore never reach a stack.
            if (hasValue) Characters.Add(new(at, length, tag == Tag.Gap ? Gap : Place, Styles.Count - 1, size));
            return;
        }
        // An invalid value pushes a copy of the surrounding entry, or one with number 0, which
        // Says ignores. Its closing tag then pops this copy and not the outer tag.
        open[(int)tag].Push(hasValue ? new(++opened, size, color, link) : open[(int)tag].TryPeek(out var around) ? around : default);
        Restyle();
        // In the middle of a line the new indent also needs a jump to that place; at the start of
        // the text or after a line break it does not.
        if (tag == Tag.Indent && hasValue && Characters.Count > 0 && Characters[^1].Rune != '\n')
            Characters.Add(new(at, length, Place, Styles.Count - 1, size));
    }

    void Close(Tag tag)
    {
        // A closing tag without an opening one is swallowed without effect.
        if (open[(int)tag].TryPop(out _)) Restyle();
    }

    bool Says(Tag tag, out OpenTag value) => open[(int)tag].TryPeek(out value) && value.Number > 0;

    void Restyle()
    {
        var style = TextStyle.Plain;
        (style.IsBold, style.IsItalic, style.IsStruck) = (Says(Tag.Bold, out _), Says(Tag.Italic, out _), Says(Tag.Strike, out _));
        if (Says(Tag.Color, out var color)) (style.Color, style.HasColor, style.Alpha) = (color.Color, true, color.Color.A);
        // The later tag decides: alpha inside color replaces the colour's alpha, while color
        // inside alpha brings its own. Without a colour its number is 0, so alpha applies.
        if (Says(Tag.Alpha, out var alpha) && alpha.Number > color.Number) style.Alpha = alpha.Color.A;
        if (Says(Tag.Size, out var size)) style.Size = size.Length;
        if (Says(Tag.Rise, out var rise)) style.Rise = rise.Length;
        if (Says(Tag.Indent, out var indent)) style.Indent = indent.Length;
        if (Says(Tag.LineIndent, out var lineIndent)) style.LineIndent = lineIndent.Length;
        if (Says(Tag.Link, out var link)) style.Link = link.Link;
        // Overwrites the last style while no character uses it, so "<b><i>x" yields one style. The
        // first style is therefore not always the plain one.
        if (Characters.Count == 0 || Characters[^1].Style < Styles.Count - 1) Styles[^1] = style;
        else Styles.Add(style);
    }
}

/// <summary>A character of the source, or a jump that a tag causes.</summary>
readonly record struct MarkedCharacter(int Source, int Length, int Rune, int Style, Length Move);

/// <summary>The formatting of a stretch of text.</summary>
struct TextStyle
{
    /// <summary>
    /// Start from this and not from default, whose alpha and size are 0 and whose link 0 would mean
    /// the first link.
    /// </summary>
    public static readonly TextStyle Plain = new() { Size = new(100, LengthUnit.Percent), Alpha = 1, Link = -1 };

    public Length Size, Rise, Indent, LineIndent;
    public Color Color;
    /// <summary>
    /// Kept apart from Color, so that it also works when HasColor is false.
    /// </summary>
    public float Alpha;
    public int Link;
    public bool HasColor, IsBold, IsItalic, IsStruck;
}
