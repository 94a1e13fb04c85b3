/*
 * Rewrites marked text as rich text in the colors of the theme. ToRich first replaces the marks
 * through Mark and then goes line by line to indent the bullets. FormatBody splits off a closing
 * example and sends both halves through ToRich.
 */
using System.Text;
using System.Text.RegularExpressions;

namespace Everglow.Forge;

/// <summary>Turns the texts that the server has about nodes into rich text: *important*, [Field], {Node}, and lines with bullets.</summary>
public static partial class SfMarkup
{
    const string Bullet = "• ", SmallLine = "<size=35%> \n</size>", Example = "\nExample:";

    /// <summary>
    /// A star counts only at the edge of a word, so 2*3*4 keeps its stars; [3] stays as it is,
    /// because a field starts with a letter.
    /// </summary>
    [GeneratedRegex("""
        (?<![\p{L}\p{Nd}]) \* (?=[\p{L}\p{Nd}]) (?<strong>.*?[\p{L}\p{Nd}]) \* (?![\p{L}\p{Nd}])
        | \[ (?=\p{L}) (?<field>[^\]\n]*) \]
        | \{ (?<node>[^}\n]*) \}
        """, RegexOptions.IgnorePatternWhitespace)]
    private static partial Regex Marked { get; }

    public static string ToRich(string? text)
    {
        if (string.IsNullOrEmpty(text)) return "";
        var rich = new StringBuilder();
        string bullet = $"<color={SkillForgeTheme.Instance.textMuted}>{Bullet}</color>";
        // Starts as true, so that a text that opens with a bullet gets no gap above it.
        bool wasBullet = true;
        foreach (string line in Marked.Replace(text, Mark).Split('\n'))
        {
            bool isBullet = line.StartsWith(Bullet);
            if (isBullet && !wasBullet) rich.Append(SmallLine);
            rich.Append(isBullet ? $"<indent=0.8em><line-indent=-0.8em>{bullet}{line[Bullet.Length..]}</line-indent></indent>" : line);
            rich.Append('\n');
            wasBullet = isBullet;
        }
        // Drops the line break that the loop adds after the last line.
        return rich.ToString(0, rich.Length - 1);
    }

    /// <summary>Turns a guide into rich text. It may end with an example.</summary>
    public static string FormatBody(string body)
    {
        // The last match counts, so an earlier example stays in the body; at + 1 skips the line
        // break that the match starts with.
        int at = body.LastIndexOf(Example, StringComparison.Ordinal);
        if (at < 0) return ToRich(body);
        string example = $"<color={SkillForgeTheme.Instance.textExample}>{ToRich(body[(at + 1)..])}</color>";
        return $"{ToRich(body[..at])}\n{SmallLine}{example}";
    }

    static string Mark(Match match)
    {
        var theme = SkillForgeTheme.Instance;
        if (match.Groups["strong"] is { Success: true } strong) return $"<color={theme.textPrimary}><b>{strong}</b></color>";
        if (match.Groups["field"] is { Success: true } field) return $"<color={theme.pieceLabel}>{field}</color>";
        string name = match.Groups["node"].Value;
        // A name that neither lookup finds stays as it was, braces included.
        if ((NodeKind.ResolvePalette(NodeType.Node, name) ?? NodeKind.Find(NodeType.Header, name)) is not { } kind) return match.Value;
        return $"<b><color={SkillForgeTheme.Family(kind.Family)}>{kind.Title}</color></b>";
    }
}
