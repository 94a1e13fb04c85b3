using System.Net;
using System.Text;
using System.Text.RegularExpressions;
using Everglow.Engine.Text;
using Everglow.Entities;

namespace Everglow.Social;

// Channels, and how a line is cleaned and formatted.
public sealed partial class UIChatActions
{
    const char ZeroWidthSpace = '\u200B', ZeroWidthJoiner = '\u200D';
    const int SkinToneModifierFirst = 0x1F3FB, SkinToneModifierLast = 0x1F3FF, DecodePasses = 3;

    /// <summary>How a channel is shown.</summary>
    /// <param name="Tag">Shown in square brackets before the sender.</param>
    public sealed record ChatChannel(string Color, string? Tag, bool ShowsSender);

    static readonly Dictionary<string, ChatChannel> channels = new(StringComparer.OrdinalIgnoreCase)
    {
        ["zone"] = new("#9CCAFD", null, true),
        ["server"] = new("#00FFFF", null, false),
        ["warning"] = new("#FF0000", null, false),
        ["whisper"] = new("#FF00FF", null, true),
        ["party"] = new("#00CCFF", "Party", true),
        ["guild"] = new("#99FF00", "Guild", true),
        ["Admin"] = new("#FFCC33", null, true),
        ["Adminyell"] = new("#FFCC33", null, true),
    };

    public static ChatChannel GetChannel(string? channel) => channels.GetValueOrDefault(channel ?? "") ?? channels["zone"];
    public static string GetChatColor(string? channel) => GetChannel(channel).Color;
    public static Color GetRGBAColor(string? channel) => Color.Parse(GetChatColor(channel));

    /// <summary>Whether players write on it; the other channels are for messages of the game.</summary>
    public static bool IsPlayerChannel(string? channel) => channel?.ToLowerInvariant() is "zone" or "whisper" or "guild" or "party";

    public static bool IsMe(string? name) => Entity.mainPlayer is { } me && me.Name.Equals(name, StringComparison.OrdinalIgnoreCase);

    /// <summary>A name as it is shown; one that begins with a digit gets no capitals.</summary>
    public static string DisplayName(string name)
    {
        string shown = PlayerNames.Shown(name);
        return shown == "" || char.IsDigit(shown[0]) ? shown : Util.ToTitleCase(shown);
    }

    /// <summary>A name for the log.</summary>
    public static string ShownName(string? name) => Util.PlainName(DisplayName(WithoutInvisible(name ?? "", false)));

    /// <summary>A name that can be clicked, unless it is the player's own.</summary>
    public static string NameLink(string? name)
    {
        string shown = ShownName(name);
        return shown == "" || IsMe(name) ? shown
            : $"<link=\"{Regex.Replace(WithoutInvisible(name!, false), "[\"<>]", "")}\">{shown}</link>";
    }

    public static string FormatLine(string? channel, string? sender, string message)
    {
        var look = GetChannel(channel);
        string before = look.Tag == null ? "" : $"<color={look.Color}>[{look.Tag}] </color>";
        if (look.ShowsSender && !string.IsNullOrEmpty(sender))
            before += $"<color=#FFFFFF>{(IsPlayerChannel(channel) ? NameLink(sender) : ShownName(sender))}:</color> ";
        if (before != "") before = $"<b>{before}</b>";
        return $"{before}<color={look.Color}>{message}</color>";
    }

    static string FormatWhisper(string direction, string? partner, string message)
    {
        string color = GetChatColor("whisper");
        return $"<b><color={color}>{direction} {NameLink(partner)}:</color></b><color={color}> {message}</color>";
    }

    /// <summary>Decodes escaped characters in a received text until none is left.</summary>
    /// <remarks>A text that is malformed or escaped too often becomes empty.</remarks>
    public static string DecodeAndClean(string? text, bool preserveNewlines)
    {
        if (string.IsNullOrEmpty(text)) return "";
        for (int pass = 0; ; pass++)
        {
            if (Decode(text) is not { } decoded) return "";
            if (decoded == text) return WithoutInvisible(StripSkinToneModifiers(text), preserveNewlines);
            if (pass == DecodePasses - 1) return "";
            text = decoded;
        }
    }

    static string? Decode(string text)
    {
        string plain = WebUtility.HtmlDecode(text);
        if (!plain.Contains('\\')) return plain;
        // A backslash at the end escapes nothing.
        if ((plain.Length - plain.TrimEnd('\\').Length) % 2 == 1) return null;
        try { return Regex.Unescape(plain); }
        catch (ArgumentException) { return null; }
    }

    /// <summary>Removes invisible characters that could reverse or break a line, and long sequences of accents on one letter.</summary>
    public static string WithoutInvisible(string text, bool preserveNewlines)
    {
        var kept = new StringBuilder(text.Length);
        foreach (var letter in text.EnumerateRunes())
        {
            bool isDropped = letter.Value is >= 0x2800 and <= 0x28FF
                || letter == Rune.ReplacementChar || Rune.GetUnicodeCategory(letter) switch
            {
                UnicodeCategory.Format => letter.Value != ZeroWidthJoiner,
                UnicodeCategory.Control => letter.Value != '\n' || !preserveNewlines,
                UnicodeCategory.LineSeparator or UnicodeCategory.ParagraphSeparator => true,
                UnicodeCategory.NonSpacingMark => !letter.IsBmp,
                _ => Unseen.Is(letter.Value),
            };
            if (!isDropped) kept.Append(letter);
        }
        // Letters with common accents are a single character now, and no font has the accents that are left. Other scripts need theirs.
        return LooseMarks().Replace(Accents.Join(kept.ToString()), "");
    }

    [GeneratedRegex(@"[\p{Mn}\p{Me}-[\uFE0F\u0591-\u1AAF\u1B00-\u1DBF\u3099\u309A\uA800-\uABFF]]|(?<=\p{Mn}{4})\p{Mn}")]
    private static partial Regex LooseMarks();

    /// <summary>The font has emoji in one colour only.</summary>
    public static string StripSkinToneModifiers(string text)
    {
        if (!text.Contains('\uD83C')) return text;
        var kept = new StringBuilder(text.Length);
        for (int i = 0; i < text.Length; i++)
        {
            if (i + 1 < text.Length && char.IsSurrogatePair(text[i], text[i + 1])
                && char.ConvertToUtf32(text[i], text[i + 1]) is >= SkinToneModifierFirst and <= SkinToneModifierLast)
                i++;
            else kept.Append(text[i]);
        }
        return kept.ToString();
    }

    /// <summary>Writes players' names in messages of the game as they are shown.</summary>
    public static string CapitalizeKnownNames(string text)
    {
        foreach (string name in KnownPlayerNames)
        {
            if (string.IsNullOrWhiteSpace(name)) continue;
            StringBuilder? written = null;
            int copied = 0;
            for (int at = 0; (at = text.IndexOf(name, at, StringComparison.OrdinalIgnoreCase)) >= 0; at += name.Length)
            {
                if (!IsWordEdge(text, at) || !IsWordEdge(text, at + name.Length)) continue;
                (written ??= new()).Append(text, copied, at - copied).Append(DisplayName(text.Substring(at, name.Length)));
                copied = at + name.Length;
            }
            if (written != null) text = written.Append(text, copied, text.Length - copied).ToString();
        }
        return text;
    }

    // A name may begin or end with a sign that does not count as a letter.
    static bool IsWordEdge(string text, int at) => !IsInWord(text, at - 1) || !IsInWord(text, at);
    static bool IsInWord(string text, int at) => at >= 0 && at < text.Length && (char.IsLetterOrDigit(text[at]) || text[at] == '_');

    /// <summary>Limits a text to a number of characters, never cutting one in the middle.</summary>
    static string Shorten(string text, int limit)
    {
        int shown = 0;
        for (int i = 0; i < text.Length;)
        {
            int length = StringInfo.GetNextTextElementLength(text, i);
            shown += text.AsSpan(i, length).Contains(ZeroWidthSpace) ? length - 1 : length;
            if (shown > limit) return text[..i] + "...";
            i += length;
        }
        return text;
    }
}
