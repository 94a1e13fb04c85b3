namespace Everglow.Engine.Text;

/// <summary>
/// The order in which people expect names: accents and capitals only decide between names that are the same without them.
/// </summary>
public sealed class NameComparer : IComparer<string?>
{
    public static NameComparer Default { get; } = new();

    // Latin, Greek and Cyrillic letters; those of other scripts have the order of their codes.
    readonly char[] places = [.. Enumerable.Range(0, 0x2000).Select(static code => Place((char)code))];

    static char Place(char letter) => char.ToLowerInvariant(Accents.Base(letter)) switch
    {
        'æ' => 'a', 'đ' or 'ð' => 'd', 'ı' => 'i', 'ł' => 'l', 'ø' or 'œ' => 'o', 'ß' => 's', 'þ' => 't', var plain => plain,
    };

    public int Compare(string? x, string? y)
    {
        (x, y) = (x ?? "", y ?? "");
        for (int i = 0, j = 0; ; i++, j++)
        {
            while (i < x.Length && Accents.IsAccent(x[i])) i++;
            while (j < y.Length && Accents.IsAccent(y[j])) j++;
            if (i >= x.Length || j >= y.Length)
            {
                if (i < x.Length || j < y.Length) return i < x.Length ? 1 : -1;
                int withAccents = string.Compare(x, y, StringComparison.OrdinalIgnoreCase);
                return withAccents != 0 ? withAccents : string.CompareOrdinal(x, y);
            }
            int difference = PlaceOf(x[i]) - PlaceOf(y[j]);
            if (difference != 0) return difference;
        }
    }

    char PlaceOf(char letter) => letter < places.Length ? places[letter] : letter;
}
