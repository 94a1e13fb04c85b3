namespace Everglow.Social;

/// <summary>Finds what a player spreads over several lines: an address, or a rude word letter by letter.</summary>
static class SpreadWords
{
    /// <summary>How many characters and seconds lines are read together.</summary>
    const int Length = 40, Time = 20;

    [PerVisit] static readonly Dictionary<string, (string Text, float Until)> last = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>The line without the rest of a rude word that the last ones have begun; null for the rest of an address.</summary>
    public static string? Censor(string player, string line)
    {
        float now = Host.Current.Clock.Unscaled;
        foreach (string old in last.Keys.Where(name => last[name].Until < now).ToList()) last.Remove(old);
        string before = last.TryGetValue(player, out var said) ? said.Text + " " : "", both = before + line;
        last[player] = (both.Length > Length ? both[^Length..] : both, now + Time);
        if (before == "") return line;
        if (ChatFilter.BlockedReason(both) is ChatFilter.NoEmails or ChatFilter.NoPages)
        {
            last.Remove(player);
            return null;
        }
        var rude = new ChatFilter().profanityCheck(both, false);
        var found = rude.indeces;
        for (int i = found.Count - 2; i >= 0; i -= 2)
        {
            // Those that stand in one line are hidden, or harmless there.
            if (found[i] < before.Length && found[i + 1] >= before.Length && !HasSense(rude.terms[i / 2], both[(found[i + 1] + 1)..]))
                (found[i], found[i + 1]) = (0, found[i + 1] - before.Length);
            else found.RemoveRange(i, 2);
        }
        return found.Count == 0 ? line : ChatFilter.maskStringByIndeces(line, found);
    }

    /// <summary>Whether the rest of a word is one itself, as in "it is asleep" after "sh".</summary>
    static bool HasSense(string word, string behind) => ChatWords.Current.profanityB.Contains(word) && behind.Any(char.IsLetter);
}
