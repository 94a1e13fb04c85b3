namespace Everglow.Social;

/// <summary>What the filter found in a text.</summary>
public sealed class ChatFilteredMessage
{
    /// <summary>1 with at least one hit, else 0.</summary>
    public int code;
    public List<string> terms = [];
    /// <summary>The first and the last character of each hit, one pair after the other.</summary>
    public List<int> indeces = [];
    /// <summary>The text with every hit masked; null without hits.</summary>
    public string? maskedMessage;

    public override string ToString() =>
        $"Code: {code}, Terms: {string.Join(", ", terms)}, Indeces:{string.Join(", ", indeces)}, msg: {maskedMessage}";
}
