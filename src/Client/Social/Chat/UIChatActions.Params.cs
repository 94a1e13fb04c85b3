namespace Everglow.Social;

// The parameters of chat commands.
public sealed partial class UIChatActions
{
    /// <summary>Reads the whole values of a line, each ended by a space. Quotes keep words together.</summary>
    /// <returns>Where the next value begins.</returns>
    static int ReadValues(string line, int start, int most, List<string> values)
    {
        bool isQuoted = false, hasContent = false;
        for (int i = start; i < line.Length && values.Count < most; i++)
        {
            if (line[i] != ' ' || isQuoted)
            {
                hasContent = true;
                isQuoted ^= line[i] == '"';
                continue;
            }
            if (hasContent) values.Add(StripQuotes(line[start..i]));
            (start, hasContent) = (i + 1, false);
        }
        return start;
    }

    /// <summary>The values of a line; the last one takes the rest of the line.</summary>
    public static List<string> TokenizeParamValues(string remainder, int paramCount)
    {
        var values = new List<string>();
        int start = ReadValues(remainder, 0, paramCount - 1, values);
        if (paramCount > 0 && StripQuotes(remainder[start..].Trim()) is { Length: > 0 } rest) values.Add(rest);
        return values;
    }

    /// <summary>Finds out which parameter of a command the player is typing.</summary>
    /// <param name="text">The whole line.</param>
    /// <param name="space">Where the command word ends.</param>
    public static ParamCursor GetParamCursor(string text, int space, int paramCount)
    {
        if (paramCount == 0) return new(-1, text.Length, "", true, []);
        var values = new List<string>();
        int start = ReadValues(text, space + 1, int.MaxValue, values);
        return new(Math.Min(values.Count, paramCount - 1), start, text[start..].TrimStart('"'), values.Count >= paramCount, values);
    }

    public static string StripQuotes(string s) => s is ['"', .. var inner, '"'] ? inner : s.TrimStart('"');

    /// <summary>Names the parameters that are still missing behind a command.</summary>
    public static string ParamHintFor(string text)
    {
        if (UIChat.PickingWhisperTarget) return text == "" ? "[Enter Player Name]" : "";
        int space = text.IndexOf(' ');
        if (!text.StartsWith('/') || space < 0 || !ChatCommandCatalog.Commands.TryGetValue(text[1..space], out var spec)
            || !ChatCommandCatalog.HasAccess(spec.Access))
            return "";
        // Split into the highest possible number of values, so that the last one does not take those behind it.
        string rest = text[(space + 1)..];
        int begun = TokenizeParamValues(rest, int.MaxValue).Count;
        if (begun >= spec.Params.Length) return "";
        return (rest == "" || rest.EndsWith(' ') ? "" : " ")
            + string.Join(" ", spec.Params.Skip(begun).Select(parameter => $"[{parameter.Name}]"));
    }

    /// <summary>Whether all values have the type that the command needs; the player is told about the first one that has not.</summary>
    static bool ValidateParamTypes(ChatCommandSpec spec, string remainder)
    {
        foreach (var (parameter, value) in spec.Params.Zip(TokenizeParamValues(remainder, spec.Params.Length)))
        {
            if (value == "" || parameter.IsValidValue(value)) continue;
            string wanted = parameter.Type == ParamType.Integer ? "a whole number" : "a number";
            UIChat.sendMessage($"'{value}' is not valid for <{parameter.Name}> - expected {wanted}.", "warning");
            return false;
        }
        return true;
    }
}
