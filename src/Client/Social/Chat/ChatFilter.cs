using System.Text;
using System.Text.RegularExpressions;

namespace Everglow.Social;

/// <summary>Decides which lines may not be sent, and masks rude words.</summary>
public sealed partial class ChatFilter
{
    public const int DIR_NONE = 0, DIR_INBOUND = 1, DIR_OUTBOUND = 2;
    const string noise = "@#$!%&*";

    static int randomMaskIndex;

    // Without backtracking, because players write the text.
    static readonly Regex emailPattern = new(@"[a-z0-9._%+-]+@[a-z0-9.-]+\.[a-z]{2,}",
        RegexOptions.IgnoreCase | RegexOptions.CultureInvariant | RegexOptions.NonBacktracking);

    [GeneratedRegex(@"\s+")] private static partial Regex Blanks { get; }

    readonly ChatWords words = ChatWords.Current;

    /// <summary>Whether a text, such as a character's name, holds a rude word.</summary>
    public static bool IsRude(string text) => new ChatFilter().profanityCheck(text, false).code == 1;

    /// <summary>Why a line may not be sent, or null.</summary>
    public static string? BlockedReason(string? message)
    {
        if (string.IsNullOrEmpty(message)) return null;
        string seen = SeenText.Of(message), shapes = SeenText.Shapes(seen), squashed = Squash(shapes);
        if (emailPattern.IsMatch(shapes) || ContainsAny(squashed, ChatWords.Current.emailWords))
            return "You are not allowed to give out your email address!";
        if (Util.IsURL(seen) || shapes != seen && WebEndings.AreIn(shapes, needPath: true))
            return "You are not allowed to send URLs in chat!";
        if (string.Concat(squashed.Where(static letter => !IsMark(letter))).Contains("password", StringComparison.Ordinal)) return "Never share your password. That message was not sent.";
        if (ContainsAny(squashed, ChatWords.Current.scamWords)) return "That message looks like a scam and was not sent.";
        return BlockedReason(SeenText.TurnedOver(message));
    }

    /// <summary>Whether a line might be an attempt to steal an account.</summary>
    public static bool IsAccountBait(string? message) =>
        !string.IsNullOrEmpty(message) && ContainsAny(Squash(SeenText.Shapes(SeenText.Of(message))), ChatWords.Current.accountBaitWords);

    public static bool ContainsAny(string text, IEnumerable<string> words)
    {
        foreach (string word in words)
            if (text.Contains(word, StringComparison.Ordinal)) return true;
        return false;
    }

    /// <summary>What a reader skips between letters.</summary>
    static bool IsMark(char letter) => char.IsPunctuation(letter) || char.IsSymbol(letter);

    static string Squash(string message) => Blanks.Replace(message.ToLowerInvariant(), "");

    /// <summary>Finds rude words, also with punctuation between their letters.</summary>
    public ChatFilteredMessage profanityCheck(string input, bool cleanSymbols)
    {
        if (cleanSymbols) input = cleanStr(input, DIR_INBOUND);
        // What the eye reads, and where it stands in the input.
        var places = Ascii.IsValid(input) ? null : new List<int>(input.Length);
        string seen = places == null ? input : SeenText.Shapes(SeenText.Of(input, places));
        var compact = new StringBuilder(seen.Length);
        var map = new List<int>(seen.Length);
        for (int i = 0; i < seen.Length; i++)
        {
            char letter = seen[i];
            if (IsMark(letter)) continue;
            compact.Append(letter);
            map.Add(places?[i] ?? i);
        }
        var result = new ChatFilteredMessage();
        string text = compact.ToString().ToLowerInvariant();
        foreach (string word in words.profanityB) Find(word, whole: true);
        foreach (string word in words.profanityA) Find(word, whole: false);
        if (SeenText.TurnedOver(input) is { } turned && profanityCheck(turned, false) is { code: 1 } found)
        {
            result.code = 1;
            result.terms.AddRange(found.terms);
            for (int i = 0; i < found.indeces.Count; i += 2)
                result.indeces.AddRange([input.Length - 1 - found.indeces[i + 1], input.Length - 1 - found.indeces[i]]);
        }
        if (result.code == 1) result.maskedMessage = maskStringByIndeces(input, result.indeces);
        return result;

        // Whether a slash stands between the hit and its letter at one end, which belongs to the word beside it: "boss/hits".
        bool TakesLetter(int end, int inward)
        {
            int outer = end - inward, between = map[end] + inward;
            return outer >= 0 && outer < text.Length && char.IsLetter(text[outer]) && map[outer] == map[end] - inward
                && input[between] is '/' or '|';
        }

        void Find(string word, bool whole)
        {
            for (int at = 0; (at = text.IndexOf(word, at, StringComparison.Ordinal)) >= 0; at += word.Length)
            {
                int end = at + word.Length;
                if (whole && (at > 0 && char.IsLetter(text[at - 1]) || end < text.Length && char.IsLetter(text[end]))) continue;
                if (words.IsHarmless(input, map[at], map[end - 1]) || TakesLetter(at, 1) || TakesLetter(end - 1, -1)) continue;
                result.code = 1;
                result.terms.Add(word);
                result.indeces.Add(map[at]);
                int last = map[end - 1];
                result.indeces.Add(char.IsHighSurrogate(input[last]) ? last + 1 : last);
            }
        }
    }

    /// <summary>Masks the characters between each first and last index; spaces stay.</summary>
    public static string maskStringByIndeces(string input, IReadOnlyList<int> indeces)
    {
        if (indeces.Count == 0 || indeces.Count % 2 == 1)
        {
            Log.Warning("*** > Utility.maskStringBetween() > Malformed indeces array.  Must be in format [start,end, start,end, etc] ");
            return "";
        }
        bool[] hidden = new bool[input.Length];
        for (int i = 0; i < indeces.Count; i += 2)
            for (int at = Math.Max(indeces[i], 0); at <= indeces[i + 1] && at < input.Length; at++) hidden[at] = true;
        var masked = new StringBuilder(input.Length);
        for (int i = 0; i < input.Length; i++)
        {
            if (!hidden[i] || input[i] == ' ') masked.Append(input[i]);
            else if (!char.IsLowSurrogate(input[i]))        // the second half of a letter
            {
                masked.Append(noise[randomMaskIndex]);
                randomMaskIndex = (randomMaskIndex + 1) % noise.Length;
            }
        }
        return masked.ToString();
    }

    /// <summary>Replaces the placeholders of special characters by these, or the other way round for lines that are sent.</summary>
    public static string cleanStr(string text, int direction)
    {
        text = text.Replace("&#", "").Replace("#038:", "");
        if (direction == DIR_OUTBOUND)
            return removeHTML(text).Replace("%", "#037:").Replace("&", "#038:").Replace("<", "#060:").Replace(">", "#062:");
        return direction == DIR_INBOUND
            ? removeHTML(text.Replace("#037:", "%").Replace("#038:", "&").Replace("#060:", "&lt;").Replace("#062:", "&gt;")) : text;
    }

    public static string removeHTML(string text) =>
        text.Replace("&nbsp;", " ", StringComparison.OrdinalIgnoreCase).Replace("<br>", " ", StringComparison.OrdinalIgnoreCase);
}
