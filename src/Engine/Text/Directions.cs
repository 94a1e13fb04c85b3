using System.Globalization;
using System.Runtime.InteropServices;
using HarfBuzzSharp;

namespace Everglow.Engine.Text;

/// <summary>Finds the direction of each character in texts that mix scripts from left to right with others from right to left.</summary>
/// <remarks>
/// These are the usual rules of Unicode for texts without control characters: what players write must not turn what stands
/// around it. So a stretch with a link or a colour of its own, such as a name in the chat, also keeps its place.
/// </remarks>
sealed class Directions
{
    enum Kind : byte { Neutral, Left, Right, Arabic, Digit, ArabicDigit, Sign, Separator, Currency, Mark }

    const string Brackets = "([{", Closing = ")]}";
    const int Deepest = 63;         // brackets within each other

    readonly List<Kind> kinds = [];
    readonly List<int> open = [];
    readonly List<(int Open, int Close)> pairs = [];
    readonly List<CharacterDirection> all = [];

    public static bool IsRightToLeft(int rune) =>
        rune is >= 0x590 and < 0x900 or >= 0xfb1d and < 0xfe00 or >= 0xfe70 and < 0xfeff or >= 0x10800 and < 0x11000
            or >= 0x1e800 and < 0x1f000;

    /// <summary>The same sign for the other direction, such as ")" for "(".</summary>
    public static int Mirror(int rune) => UnicodeFunctions.Default.GetMirroring(rune);

    /// <summary>Whether the text as a whole runs from right to left.</summary>
    public bool RunsBack { get; private set; }

    public CharacterDirection this[int character] => all.Count == 0 ? default : all[character];

    public void Read(Markup markup)
    {
        all.Clear();
        RunsBack = false;
        if (!markup.IsMixed) return;
        var letters = CollectionsMarshal.AsSpan(markup.Characters);
        byte stretch = 0;
        for (int from = 0; from < letters.Length; stretch++)
        {
            int to = from + 1;
            while (to < letters.Length && !IsEdge(letters[to - 1]) && !IsEdge(letters[to])
                && Belong(markup.Styles[letters[from].Style], markup.Styles[letters[to].Style])) to++;
            if (from > 0 && !IsEdge(letters[from - 1])) to = Math.Min(to, SkipSigns(letters, from, to));
            Read(letters[from..to], stretch);
            from = to;
        }
    }

    static bool IsEdge(in MarkedCharacter letter) => letter.Rune is '\n' or Markup.Gap or Markup.Place;

    static bool Belong(in TextStyle a, in TextStyle b) => a.Link == b.Link && a.HasColor == b.HasColor && a.Color == b.Color;

    // What separates a name from the text behind it, such as ": ", belongs to neither.
    static int SkipSigns(ReadOnlySpan<MarkedCharacter> letters, int from, int to)
    {
        for (int at = from; at < to && KindOf(letters[at].Rune) is Kind.Neutral or Kind.Separator; at++)
            if (letters[at].Rune == ' ') return at + 1;
        return to;
    }

    void Read(ReadOnlySpan<MarkedCharacter> letters, byte stretch)
    {
        kinds.Clear();
        foreach (ref readonly var letter in letters) kinds.Add(KindOf(letter.Rune));
        var found = CollectionsMarshal.AsSpan(kinds);
        int first = found.IndexOfAny(Kind.Left, Kind.Right, Kind.Arabic);
        bool isBack = first >= 0 && found[first] != Kind.Left;
        if (all.Count == 0) RunsBack = isBack;
        var around = isBack ? Kind.Right : Kind.Left;
        SettleNumbers(found, around);
        FindPairs(letters);
        foreach (var (from, to) in pairs) SettleBrackets(found, from, to, around);
        SettleNeutrals(found, around);
        foreach (var kind in found)
            all.Add(new((byte)(kind == Kind.Right ? 1 : kind != Kind.Left || isBack ? 2 : 0), stretch));
    }

    static void SettleNumbers(Span<Kind> kinds, Kind around)
    {
        var (before, letter) = (around, around);
        foreach (ref var kind in kinds)
        {
            if (kind == Kind.Mark) kind = before;
            if (kind is Kind.Left or Kind.Right or Kind.Arabic) letter = kind;
            if (kind == Kind.Digit && letter == Kind.Arabic) kind = Kind.ArabicDigit;
            before = kind;
        }
        // One sign within a number belongs to it, and so do all currencies beside it.
        for (int i = 1; i + 1 < kinds.Length; i++)
            if (kinds[i - 1] == kinds[i + 1] && (kinds[i] == Kind.Separator && kinds[i - 1] is Kind.Digit or Kind.ArabicDigit
                || kinds[i] == Kind.Sign && kinds[i - 1] == Kind.Digit)) kinds[i] = kinds[i - 1];
        for (int i = 1; i < kinds.Length; i++)
            if (kinds[i] == Kind.Currency && kinds[i - 1] == Kind.Digit) kinds[i] = Kind.Digit;
        for (int i = kinds.Length - 2; i >= 0; i--)
            if (kinds[i] == Kind.Currency && kinds[i + 1] == Kind.Digit) kinds[i] = Kind.Digit;
        letter = around;
        foreach (ref var kind in kinds)
        {
            if (kind == Kind.Arabic) kind = Kind.Right;
            if (kind is Kind.Sign or Kind.Separator or Kind.Currency) kind = Kind.Neutral;
            if (kind is Kind.Left or Kind.Right) letter = kind;
            if (kind == Kind.Digit && letter == Kind.Left) kind = Kind.Left;
        }
    }

    void FindPairs(ReadOnlySpan<MarkedCharacter> letters)
    {
        open.Clear();
        pairs.Clear();
        for (int i = 0; i < letters.Length && open.Count < Deepest; i++)
        {
            int rune = letters[i].Rune;
            if (rune is '(' or '[' or '{') open.Add(i);
            if (rune is not (')' or ']' or '}')) continue;
            int at = open.Count - 1;
            while (at >= 0 && letters[open[at]].Rune != Brackets[Closing.IndexOf((char)rune)]) at--;
            if (at < 0) continue;
            pairs.Add((open[at], i));
            open.RemoveRange(at, open.Count - at);
        }
        pairs.Sort();
    }

    // Both brackets of a pair run like the letters between them, or they would stand on the same side.
    static void SettleBrackets(Span<Kind> kinds, int from, int to, Kind around)
    {
        bool hasOther = false, hasSame = false;
        foreach (var kind in kinds[(from + 1)..to])
        {
            if (kind == Kind.Neutral) continue;
            hasSame = Side(kind) == around;
            hasOther |= !hasSame;
            if (hasSame) break;
        }
        if (!hasOther && !hasSame) return;
        int before = kinds[..from].LastIndexOfAnyExcept(Kind.Neutral);
        kinds[from] = kinds[to] = hasSame || before < 0 ? around : Side(kinds[before]);
    }

    static Kind Side(Kind kind) => kind == Kind.Left ? Kind.Left : Kind.Right;

    // Signs and blanks follow the letters on both sides, or else the whole text.
    static void SettleNeutrals(Span<Kind> kinds, Kind around)
    {
        for (int from = 0; from < kinds.Length; from++)
        {
            if (kinds[from] != Kind.Neutral) continue;
            int to = from;
            while (to < kinds.Length && kinds[to] == Kind.Neutral) to++;
            var before = from == 0 ? around : Side(kinds[from - 1]);
            var after = to == kinds.Length ? around : Side(kinds[to]);
            kinds[from..to].Fill(before == after ? before : around);
            from = to;
        }
    }

    static Kind KindOf(int rune)
    {
        if (rune < 0) return Kind.Neutral;
        if (rune is >= '0' and <= '9' or >= 0x6f0 and <= 0x6f9) return Kind.Digit;
        if (rune is >= 0x660 and <= 0x669 or 0x66b or 0x66c) return Kind.ArabicDigit;
        if (rune is '+' or '-') return Kind.Sign;
        if (rune is ',' or '.' or '/' or ':' or 0xa0) return Kind.Separator;
        if (rune is '#' or '%') return Kind.Currency;
        return CharUnicodeInfo.GetUnicodeCategory(rune) switch
        {
            UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark => Kind.Mark,
            UnicodeCategory.CurrencySymbol => Kind.Currency,
            <= UnicodeCategory.OtherLetter or UnicodeCategory.SpacingCombiningMark or UnicodeCategory.DecimalDigitNumber
                or UnicodeCategory.LetterNumber => !IsRightToLeft(rune) ? Kind.Left
                    : rune is >= 0x600 and < 0x7c0 or >= 0x860 and < 0x900 or >= 0xfb50 and < 0xff00 ? Kind.Arabic : Kind.Right,
            _ => Kind.Neutral,
        };
    }
}

/// <summary>How a character runs: odd levels from right to left, and higher ones within those below them.</summary>
/// <param name="Stretch">Changes between parts of the text that keep their place from left to right.</param>
readonly record struct CharacterDirection(byte Level, byte Stretch)
{
    public bool RunsBack => Level % 2 != 0;
}
