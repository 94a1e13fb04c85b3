namespace Everglow.Social;

/// <summary>The words that the chat's filter looks for.</summary>
public sealed class ChatWords
{
    public string[] emailWords = [], scamWords = [], accountBaitWords = [];
    /// <summary>Rude as whole words, but also part of harmless ones.</summary>
    public string[] profanityB = [];
    /// <summary>Rude anywhere in a word.</summary>
    public string[] profanityA = [];

    static ChatWords? current;

    public static ChatWords Current => current ??= Library.Load<ChatWords>("Data/ChatWords") ?? new();
}
