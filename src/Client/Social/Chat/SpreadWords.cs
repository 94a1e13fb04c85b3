namespace Everglow.Social;

/// <summary>Finds what a player spreads over several lines, such as a rude word letter by letter.</summary>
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
        if (ChatFilter.BlockedReason(both) != null)
        {
            last.Remove(player);
            return null;
        }
        var found = new ChatFilter().profanityCheck(both, false).indeces;
        for (int i = found.Count - 2; i >= 0; i -= 2)
        {
            // Those that stand in one line are hidden, or harmless there.
            if (found[i] < before.Length && found[i + 1] >= before.Length) (found[i], found[i + 1]) = (0, found[i + 1] - before.Length);
            else found.RemoveRange(i, 2);
        }
        return found.Count == 0 ? line : ChatFilter.maskStringByIndeces(line, found);
    }
}
