namespace Everglow.Social;

/// <summary>The words that the chat's filter looks for.</summary>
public sealed class ChatWords
{
    public string[] emailWords = [], scamWords = [], accountBaitWords = [];
    /// <summary>Rude as whole words, but also part of harmless ones.</summary>
    public string[] profanityB = [];
    /// <summary>Rude anywhere in a word.</summary>
    public string[] profanityA = [];

    /// <summary>They hold a rude word, or do without their accents.</summary>
    public string[] harmless = [];

    static ChatWords? current;

    public static ChatWords Current => current ??= Library.Load<ChatWords>("Data/ChatWords") ?? new();

    /// <summary>Whether the characters from the first to the last one belong to a harmless word.</summary>
    public bool IsHarmless(string text, int first, int last)
    {
        foreach (string word in harmless)
        {
            int from = Math.Max(0, last + 1 - word.Length), to = Math.Min(text.Length, first + word.Length);
            if (from < to && text.AsSpan(from..to).Contains(word, StringComparison.OrdinalIgnoreCase)) return true;
        }
        return false;
    }
}
