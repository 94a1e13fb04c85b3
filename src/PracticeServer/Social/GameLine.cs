using System.Globalization;
using System.Runtime.CompilerServices;
using System.Text;

namespace Everglow.PracticeServer;

/// <summary>A line that the game says, and the texts that were filled into it.</summary>
/// <remarks>Players may have chosen these, such as names, so clients treat them like what players write.</remarks>
[InterpolatedStringHandler]
sealed class GameLine(int length, int holes)
{
    readonly StringBuilder text = new(length + holes * 10);

    public JArray Filled { get; } = [];

    public static implicit operator GameLine(string text)
    {
        var line = new GameLine(text.Length, 0);
        line.AppendLiteral(text);
        return line;
    }

    public void AppendLiteral(string words) => text.Append(words);

    public void AppendFormatted(string? words)
    {
        text.Append(words);
        if (!string.IsNullOrEmpty(words)) Filled.Add(words);
    }

    public void AppendFormatted<T>(T value, string? format = null) =>
        text.AppendFormat(CultureInfo.InvariantCulture, $"{{0:{format}}}", value);

    public override string ToString() => text.ToString();
}
