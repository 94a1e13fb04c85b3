namespace Everglow.Social;

/// <summary>Where in the parameters of a command the player is typing.</summary>
/// <param name="ParamIndex">The parameter; -1 for a command without any.</param>
/// <param name="Start">Where its value begins in the line.</param>
/// <param name="PartialValue">What is typed of it.</param>
/// <param name="IsPastAllParams">Whether all parameters have a whole value.</param>
/// <param name="CompletedValues">The values before it.</param>
public readonly record struct ParamCursor(int ParamIndex, int Start, string PartialValue, bool IsPastAllParams,
    List<string> CompletedValues)
{
    /// <param name="line">The whole line.</param>
    /// <param name="space">Where the command word ends.</param>
    public static ParamCursor Of(string line, int space, int paramCount)
    {
        if (paramCount == 0) return new(-1, line.Length, "", true, []);
        var values = new List<string>();
        int start = space + 1;
        bool isQuoted = false, hasContent = false;
        for (int i = start; i < line.Length; i++)
        {
            if (line[i] != ' ' || isQuoted)
            {
                hasContent = true;
                isQuoted ^= line[i] == '"';
                continue;
            }
            if (hasContent) values.Add(UIChatActions.StripQuotes(line[start..i]));
            (start, hasContent) = (i + 1, false);
        }
        return new(Math.Min(values.Count, paramCount - 1), start, line[start..].TrimStart('"'), values.Count >= paramCount, values);
    }
}
