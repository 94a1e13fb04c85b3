using System.Globalization;
using System.Text.RegularExpressions;

namespace Everglow.Engine.Text;

/// <summary>A text with caret and selection, and the operations that keys perform on it.</summary>
sealed partial class EditedText
{
    int caret, anchor;

    public string Value { get; private set; } = "";
    public int Start => Math.Min(caret, anchor);
    public int End => Math.Max(caret, anchor);
    public bool HasSelection => caret != anchor;
    public string Selected => Value[Start..End];

    public int Caret
    {
        get => caret;
        set => caret = Math.Clamp(value, 0, Value.Length);
    }

    /// <summary>Where the selection began; its other end is the caret.</summary>
    public int Anchor
    {
        get => anchor;
        set => anchor = Math.Clamp(value, 0, Value.Length);
    }

    public void Set(string value)
    {
        Value = value;
        (Caret, Anchor) = (caret, anchor);
    }

    public void Select(int from, int to) => (Anchor, Caret) = (from, to);

    public void MoveTo(int place, bool isSelecting)
    {
        Caret = place;
        if (!isSelecting) Anchor = caret;
    }

    /// <summary>Replaces the selection with text and puts the caret behind it.</summary>
    public void Replace(string text)
    {
        int end = Start + text.Length;
        Value = string.Concat(Value.AsSpan(0, Start), text, Value.AsSpan(End));
        Select(end, end);
    }

    /// <summary>The position one character or one word further on, or back.</summary>
    public int Next(int from, bool back, bool word)
    {
        if (word) return back ? WordStart(from) : WordEnd(from);
        if (!back) return from + StringInfo.GetNextTextElementLength(Value.AsSpan(from));
        // Combined characters can only be found by reading forwards, so it starts a little earlier.
        int at = Math.Max(0, from - 16), last = at;
        if (at > 0 && char.IsLowSurrogate(Value[at])) last = ++at;
        while (at < from) (last, at) = (at, at + StringInfo.GetNextTextElementLength(Value.AsSpan(at)));
        return last;
    }

    int WordStart(int at)
    {
        while (at > 0 && !IsWord(Value[at - 1])) at--;
        while (at > 0 && IsWord(Value[at - 1])) at--;
        return at;
    }

    int WordEnd(int at)
    {
        while (at < Value.Length && IsWord(Value[at])) at++;
        while (at < Value.Length && !IsWord(Value[at])) at++;
        return at;
    }

    /// <summary>Selects the word, the whole number, or the gap between two words, at a position.</summary>
    public void SelectWord(int at)
    {
        if (Value.Length == 0) return;
        int from = Math.Min(at, Value.Length - 1), to = from;
        for (var number = Number.Match(Value); number.Success && number.Index <= from; number = number.NextMatch())
            if (from < number.Index + number.Length)
            {
                Select(number.Index, number.Index + number.Length);
                return;
            }
        bool isWord = IsWord(Value[from]);
        while (from > 0 && IsWord(Value[from - 1]) == isWord) from--;
        while (to < Value.Length && IsWord(Value[to]) == isWord) to++;
        Select(from, to);
    }

    /// <summary>A number that is no part of a word. The sign is its own unless something stands before it, as in "5-6".</summary>
    [GeneratedRegex(@"((?<![\w'.)+-])[+-])?(?<![\w'.])([0-9]+(\.[0-9]+)?|\.[0-9]+)([eE][+-]?[0-9]+)?(?![\w']|\.[0-9])",
        RegexOptions.ExplicitCapture)]
    private static partial Regex Number { get; }

    static bool IsWord(char letter) =>
        char.IsLetterOrDigit(letter) || letter is '_' or '\'' || char.IsSurrogate(letter)
            || char.GetUnicodeCategory(letter) == UnicodeCategory.NonSpacingMark;
}
