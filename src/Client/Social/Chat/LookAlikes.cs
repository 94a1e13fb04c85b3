using System.Collections.Frozen;
using System.Text;

namespace Everglow.Social;

/// <summary>Signs that an eye reads as Latin letters and digits. The runtime knows none of them without data of the system.</summary>
public sealed class LookAlikes
{
    // Each entry is what is read, a space, and the signs that are read so.
    public string[] masks = [], letters = [], besideLatin = [], altered = [];

    static LookAlikes? current;

    static LookAlikes Current => current ??= (Library.Load<LookAlikes>("Data/LookAlikes") ?? new()).Sort();

    FrozenDictionary<int, string> anywhere = FrozenDictionary<int, string>.Empty;
    FrozenDictionary<char, char> alone = FrozenDictionary<char, char>.Empty, mixed = FrozenDictionary<char, char>.Empty;

    LookAlikes Sort()
    {
        anywhere = Pairs(masks).ToFrozenDictionary();
        alone = Single([.. letters, .. altered]);
        mixed = Single([.. letters, .. besideLatin]);
        return this;
    }

    static FrozenDictionary<char, char> Single(string[] entries) =>
        Pairs(entries).Select(static it => KeyValuePair.Create((char)it.Key, it.Value[0])).ToFrozenDictionary();

    static IEnumerable<KeyValuePair<int, string>> Pairs(string[] entries) =>
        from entry in entries
        let parts = entry.Split(' ')
        from sign in parts[1].EnumerateRunes()
        select KeyValuePair.Create(sign.Value, parts[0]);

    /// <summary>What a sign is read as in any text, or null.</summary>
    public static string? Anywhere(Rune sign) => Current.anywhere.GetValueOrDefault(sign.Value);

    /// <summary>The letter that another one is read as in words of its own alphabet, or itself.</summary>
    public static char Alone(char letter) => Current.alone.GetValueOrDefault(letter, letter);

    /// <summary>The letter that one of another alphabet is read as between Latin ones, or itself.</summary>
    public static char BesideLatin(char letter) => Current.mixed.GetValueOrDefault(letter, letter);
}
