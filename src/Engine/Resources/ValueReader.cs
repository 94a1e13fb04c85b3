/*
 * Turns the text of template attributes into typed values. TryRead unwraps nullable types, sends
 * enums to EnumOf and looks up the rest in Readers, whose entries lead to the same helpers that
 * other code can call directly. Text that does not fit ends in a FormatException that quotes it,
 * while a type without a reader only makes TryRead return false. For unknown enum and layer names
 * the message also gets the nearest known name from Suggest, measured by edit distance.
 */
using System.Collections;
using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Resources;

/// <summary>Parses the attribute values of templates.</summary>
static class ValueReader
{
    /// <summary>
    /// A type added here is accepted by both Holds and TryRead. In the vector and rectangle
    /// entries, "is var at" always matches and only names the array, so the default branch is not
    /// reached.
    /// </summary>
    static readonly Dictionary<Type, Func<string, object>> Readers = new()
    {
        [typeof(string)] = text => text,
        [typeof(bool)] = text => Flag(text),
        [typeof(float)] = text => Number(text),
        [typeof(double)] = text => Finite<double>(text),
        [typeof(int)] = text => Parse<int>(text),
        [typeof(uint)] = text => uint.TryParse(text, out uint number) ? number : LayerMask(text),
        [typeof(long)] = text => Parse<long>(text),
        [typeof(ulong)] = text => Parse<ulong>(text),
        [typeof(short)] = text => Parse<short>(text),
        [typeof(byte)] = text => Parse<byte>(text),
        [typeof(char)] = text => text.Length == 1 ? text[0] : throw Not(text, "one letter"),
        [typeof(Color)] = text => Color.TryParse(text, out var color) ? color : throw Not(text, "a colour"),
        [typeof(Curve)] = ReadCurve,
        [typeof(Vector2)] = text => Vector2(text),
        [typeof(Vector3)] = text => Vector3(text),
        [typeof(Vector4)] = text => Numbers(text, 4, 4) is var at ? new Vector4(at[0], at[1], at[2], at[3]) : default,
        [typeof(Rect)] = text => Numbers(text, 4, 4) is var at ? new Rect(at[0], at[1], at[2], at[3]) : default,
        [typeof(DateTime)] = text => DateTime.TryParse(text, out var time) ? time : throw Not(text, "a time"),
    };

    /// <summary>Whether the value itself is written in the text; content, references, lists and records are read elsewhere.</summary>
    public static bool Holds(Type type) => type.IsEnum || Readers.ContainsKey(Nullable.GetUnderlyingType(type) ?? type);

    /// <summary>Parses a value that is written in the text itself.</summary>
    /// <returns>Whether the type can be written that way.</returns>
    public static bool TryRead(string text, Type type, out object? value)
    {
        value = null;
        if (Nullable.GetUnderlyingType(type) is { } inner)
        {
            // The one case that returns true with a null value: empty text for a nullable type
            // means no value. For other types the empty text goes to the reader.
            if (text == "") return true;
            type = inner;
        }
        if (type.IsEnum) value = EnumOf(text, type);
        else if (Readers.TryGetValue(type, out var read)) value = read(text);
        return value != null;
    }

    /// <summary>
    /// Blanks around the word are ignored but case counts, so " true " passes and "True" throws.
    /// </summary>
    public static bool Flag(string text) =>
        text.Trim() switch { "true" or "1" => true, "false" or "0" => false, _ => throw Not(text, "true or false") };

    public static float Number(string text) => Finite<float>(text);

    /// <summary>"NaN" and what is too large are no numbers: a body there would keep the physics busy without end.</summary>
    static T Finite<T>(string text) where T : IFloatingPoint<T> =>
        Parse<T>(text, "a number") is var number && T.IsFinite(number) ? number : throw Not(text, "a number");

    /// <summary>
    /// Out of range counts as unreadable: "300" for a byte throws just as "abc" does.
    /// </summary>
    static T Parse<T>(string text, string what = "a whole number that fits") where T : ISpanParsable<T> =>
        T.TryParse(text, null, out var number) ? number : throw Not(text, what);

    /// <summary>Reads numbers separated by blanks.</summary>
    public static float[] Numbers(string text, int least, int most)
    {
        // A null separator splits at any white space, and empty parts are dropped, so line breaks
        // and repeated blanks do no harm.
        string[] parts = text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        if (parts.Length < least || parts.Length > most) throw Not(text, least == most ? $"{least} numbers" : $"{least} to {most} numbers");
        return Array.ConvertAll(parts, Number);
    }

    public static Vector2 Vector2(string text) => Numbers(text, 2, 2) is var at ? new(at[0], at[1]) : default;
    /// <summary>
    /// The third number may be left out: "1 2" gives (1, 2, 0).
    /// </summary>
    public static Vector3 Vector3(string text) => Numbers(text, 2, 3) is var at ? new(at[0], at[1], at.Length > 2 ? at[2] : 0) : default;

    static Curve ReadCurve(string text)
    {
        // Replaces the parser's own message with one that shows the expected form; other
        // exceptions pass through.
        try { return Curve.Parse(text); }
        catch (FormatException) { throw Not(text, "a curve: keys are 'time,value' or 'time,value,in,out'"); }
    }

    static object EnumOf(string text, Type type)
    {
        // Enum.TryParse combines names separated by commas, so "A|B" becomes "A,B" and yields both
        // flags. The false makes case count.
        if (Enum.TryParse(type, text.Replace('|', ','), false, out object? value)) return value!;
        throw new FormatException($"{type.Name} has no '{text}'.{Suggest.From(text, Enum.GetNames(type))}");
    }

    static uint LayerMask(string text)
    {
        uint mask = 0;
        foreach (string part in text.Split('|'))
        {
            int layer = Layers.Find(part.Trim());
            if (layer < 0) throw new FormatException($"there is no layer '{part.Trim()}'.{Suggest.From(part, Layers.Names)}");
            // Each layer sets the bit of its index: layers 0 and 3 give 1 | 8 = 9. The index must
            // stay below 32, because the shift uses only its low five bits.
            mask |= 1u << layer;
        }
        return mask;
    }

    /// <summary>
    /// Returns the exception instead of throwing it, so that callers can write "throw Not(...)"
    /// inside an expression.
    /// </summary>
    static FormatException Not(string text, string what) => new($"'{text}' is not {what}");

    /// <summary>The element type of a list or array, or null.</summary>
    public static Type? EntryType(Type type) =>
        type.IsArray ? type.GetElementType()
        : type.IsGenericType && typeof(IList).IsAssignableFrom(type) ? type.GetGenericArguments()[0] : null;
}

/// <summary>Finds a similar name for an error message: "did you mean ...".</summary>
static class Suggest
{
    public static string From(string wrong, IEnumerable<string> known)
    {
        string? best = null;
        // One more than the edits allowed, as the comparison below is strict: 4 letters allow 2
        // edits, 12 letters allow 4. On a tie the earlier name stays.
        int least = Math.Max(2, wrong.Length / 3) + 1;
        foreach (string name in known)
        {
            int distance = Distance(wrong, name);
            if (distance < least) (least, best) = (distance, name);
        }
        // Starts with a blank so that callers can append it straight after their sentence; it is
        // empty if nothing is near enough.
        return best == null ? "" : $" Did you mean '{best}'?";
    }

    static int Distance(string a, string b)
    {
        // Edit distance, ignoring case, with a single row: row[j] is the cost of turning the
        // letters of a read so far into the first j letters of b. For "ab" and "b" the row goes
        // from 0 1 to 1 1 to 2 1, so the distance is 1.
        int[] row = new int[b.Length + 1];
        for (int j = 0; j < row.Length; j++) row[j] = j;
        for (int i = 1; i <= a.Length; i++)
        {
            // Holds the previous row's value to the upper left, which the writes to row would
            // otherwise destroy.
            int corner = row[0];
            row[0] = i;
            for (int j = 1; j <= b.Length; j++)
            {
                int change = corner + (char.ToLowerInvariant(a[i - 1]) == char.ToLowerInvariant(b[j - 1]) ? 0 : 1);
                corner = row[j];
                // Here row[j] is still the previous row's value, for dropping a letter of a, while
                // row[j - 1] is already new, for inserting one of b.
                row[j] = Math.Min(change, Math.Min(row[j], row[j - 1]) + 1);
            }
        }
        return row[^1];
    }
}
