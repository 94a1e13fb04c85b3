using System.Text;
using System.Text.RegularExpressions;

namespace Everglow.Social;

/// <summary>Decides which lines may not be sent, and masks rude words.</summary>
public sealed partial class ChatFilter
{
    public const int DIR_NONE = 0, DIR_INBOUND = 1, DIR_OUTBOUND = 2;
    const string noise = "@#$!%&*";
    internal const string NoEmails = "You are not allowed to give out your email address!";
    internal const string NoPages = "You are not allowed to send URLs in chat!";

    static int randomMaskIndex;

    // Without backtracking, because players write the text.
    static readonly Regex emailPattern = new(@"[a-z0-9._%+-]+@[a-z0-9.-]+\.[a-z]{2,}",
        RegexOptions.IgnoreCase | RegexOptions.CultureInvariant | RegexOptions.NonBacktracking);

    [GeneratedRegex(@"\s+")] private static partial Regex Blanks { get; }

    /// <summary>The beginning of "Come on!", which ends no address.</summary>
    [GeneratedRegex(@"(?<![\w.])com(?=[a-z])", RegexOptions.IgnoreCase | RegexOptions.CultureInvariant)]
    private static partial Regex OtherWords { get; }

    /// <summary>Those of "l a m p s . c o m".</summary>
    [GeneratedRegex(@"(?<=(?<!\S)\S)\s+(?=\S(?!\S))")] private static partial Regex SpelledBlanks { get; }

    /// <summary>The dots of "lamps (dot) com" and "lamps[.]com".</summary>
    [GeneratedRegex(@"(?<=\w)(\W+dot\W+(?=(com|net|org|gg|io|tv)\b)|[\[({<""']+\.[\])}>""']+)(?=\w)",
        RegexOptions.IgnoreCase | RegexOptions.CultureInvariant)]
    private static partial Regex SpelledDots { get; }

    /// <summary>As people misspell it. "Grandpa's word" is none, so blanks count here.</summary>
    [GeneratedRegex(@"\bpas+(w|vv)o+rd", RegexOptions.IgnoreCase | RegexOptions.CultureInvariant)]
    private static partial Regex Password { get; }

    readonly ChatWords words = ChatWords.Current;

    /// <summary>Whether a text, such as a character's name, holds a rude word.</summary>
    public static bool IsRude(string text) => new ChatFilter().profanityCheck(text, false).code == 1;

    /// <summary>Why a line may not be sent, or null.</summary>
    public static string? BlockedReason(string? message)
    {
        if (string.IsNullOrEmpty(message)) return null;
        string seen = SeenText.Of(message), shapes = SeenText.Shapes(seen), squashed = Squash(shapes);
        string letters = Reading.WithoutMarks(Squash(OtherWords.Replace(shapes, "")));
        // With letters for signs that are written in their place.
        string read = Reading.SignsAsLetters(squashed);
        if (emailPattern.IsMatch(shapes) || ContainsAny(letters, ChatWords.Current.emailWords)) return NoEmails;
        seen = SpelledDots.Replace(SpelledBlanks.Replace(seen, ""), ".");
        if (Util.IsURL(seen) || shapes != seen && WebEndings.AreIn(shapes, needPath: true))
            return NoPages;
        if (Password.IsMatch(shapes) || letters.Contains("password", StringComparison.Ordinal)
            || Reading.WithoutMarks(read).Contains("password", StringComparison.Ordinal))
            return "Never share your password. That message was not sent.";
        if (ContainsAny(read, ChatWords.Current.scamWords)) return "That message looks like a scam and was not sent.";
        return SeenText.TurnedOver(message).Select(BlockedReason).FirstOrDefault(static reason => reason != null);
    }

    /// <summary>Whether a line might be an attempt to steal an account.</summary>
    public static bool IsAccountBait(string? message) =>
        !string.IsNullOrEmpty(message) && ContainsAny(
            Reading.WithoutMarks(Reading.SignsAsLetters(Squash(SeenText.Shapes(SeenText.Of(message))))), ChatWords.Current.accountBaitWords);

    public static bool ContainsAny(string text, IEnumerable<string> words)
    {
        foreach (string word in words)
            if (text.Contains(word, StringComparison.Ordinal)) return true;
        return false;
    }

    static string Squash(string message) => Blanks.Replace(message.ToLowerInvariant(), "");

    /// <summary>Finds rude words, also with punctuation between their letters.</summary>
    public ChatFilteredMessage profanityCheck(string input, bool cleanSymbols)
    {
        if (cleanSymbols) input = cleanStr(input, DIR_INBOUND);
        // What the eye reads, and where it stands in the input.
        var places = Ascii.IsValid(input) ? null : new List<int>(input.Length);
        string seen = places == null ? input : SeenText.Shapes(SeenText.Of(input, places));
        var result = new ChatFilteredMessage();
        int known = 0;
        foreach (var reading in Reading.All(seen))
        {
            foreach (string word in words.profanityB) Find(reading, word, whole: true);
            foreach (string word in words.profanityA) Find(reading, word, whole: false);
            known = result.indeces.Count;
        }
        foreach (string turned in SeenText.TurnedOver(input))
        {
            if (profanityCheck(turned, false) is not { code: 1 } found) continue;
            result.code = 1;
            result.terms.AddRange(found.terms);
            for (int i = 0; i < found.indeces.Count; i += 2)
                result.indeces.AddRange([input.Length - 1 - found.indeces[i + 1], input.Length - 1 - found.indeces[i]]);
        }
        if (result.code == 1) result.maskedMessage = maskStringByIndeces(input, result.indeces);
        return result;

        void Find(Reading reading, string word, bool whole)
        {
            for (int at = 0; (at = reading.Text.IndexOf(word, at, StringComparison.Ordinal)) >= 0; at += word.Length)
            {
                if (!reading.Shows(at, at + word.Length, whole)) continue;
                var (first, last) = (reading.Places[at], reading.Places[at + word.Length - 1]);
                if (places != null) (first, last) = (places[first], places[last]);
                if (words.IsHarmless(input, first, last)) continue;
                if (char.IsHighSurrogate(input[last])) last++;
                if (IsKnown(first, last)) continue;
                result.code = 1;
                result.terms.Add(word);
                result.indeces.AddRange([first, last]);
            }
        }

        // Whether another reading has found it.
        bool IsKnown(int first, int last)
        {
            for (int i = 0; i < known; i += 2)
                if (result.indeces[i] <= first && last <= result.indeces[i + 1]) return true;
            return false;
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
