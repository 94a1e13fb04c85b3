namespace Everglow.Social;

// The parameters of chat commands.
public sealed partial class UIChatActions
{
    /// <summary>The values of a line; the last one takes the rest of the line. Quotes keep words together.</summary>
    public static List<string> TokenizeParamValues(string remainder, int paramCount)
    {
        var values = new List<string>();
        int start = 0;
        bool isQuoted = false, hasContent = false;
        for (int i = 0; i < remainder.Length && values.Count < paramCount - 1; i++)
        {
            if (remainder[i] != ' ' || isQuoted)
            {
                hasContent = true;
                isQuoted ^= remainder[i] == '"';
                continue;
            }
            if (hasContent) values.Add(StripQuotes(remainder[start..i]));
            (start, hasContent) = (i + 1, false);
        }
        if (paramCount > 0 && StripQuotes(remainder[start..].Trim()) is { Length: > 0 } rest) values.Add(rest);
        return values;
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
