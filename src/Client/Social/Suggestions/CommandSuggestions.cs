using Everglow.Figures;

namespace Everglow.Social;

/// <summary>A command or an emote that fits what the player has typed.</summary>
public readonly record struct Suggestion(string Command, string Hint);

/// <summary>Finds commands by their beginning, also with typing errors.</summary>
public static class CommandSuggestions
{
    const int Exact = -1;

    /// <summary>The commands and emotes for a word behind the slash, the best first.</summary>
    public static List<Suggestion> GetSuggestions(string typed, int max)
    {
        int tolerance = AllowedTypos(typed.Length);
        var found = new Dictionary<string, (int Distance, string Hint)>(StringComparer.OrdinalIgnoreCase);
        foreach (var (key, spec) in ChatCommandCatalog.Commands)
        {
            if (!ChatCommandCatalog.HasAccess(spec.Access)) continue;
            bool isExact = Same(key, typed);
            // An alias is found only by its whole name.
            if (!isExact && !Same(key, spec.Name)) continue;
            int distance = isExact ? Exact : PrefixTypoDistance(typed, key);
            if (distance <= tolerance && (!found.TryGetValue(spec.Name, out var known) || distance < known.Distance))
                found[spec.Name] = (distance, spec.BuildRowHint());
        }
        foreach (var emote in EmoteManager.Instance?.emotes ?? [])
        {
            string name = emote.slashCommand.TrimStart('/');
            if (name == "" || ChatCommandCatalog.Commands.ContainsKey(name) || found.ContainsKey(name)) continue;
            int distance = Same(name, typed) ? Exact : PrefixTypoDistance(typed, name);
            if (distance <= tolerance) found[name] = (distance, "Emote");
        }
        // Typing errors count only if nothing fits without.
        int worst = found.Values.Any(static one => one.Distance < 1) ? 0 : int.MaxValue;
        return [.. found.Where(one => one.Value.Distance <= worst).OrderBy(static one => one.Value.Distance).ThenBy(static one => one.Key,
            StringComparer.OrdinalIgnoreCase)
            .Take(max).Select(static one => new Suggestion(one.Key, one.Value.Hint))];
    }

    static bool Same(string a, string b) => a.Equals(b, StringComparison.OrdinalIgnoreCase);

    public static int AllowedTypos(int typedLength) => typedLength < 3 ? 0 : typedLength < 6 ? 1 : 2;

    /// <summary>
    /// How many letters have to be added, removed, changed or swapped with their neighbour until a word begins like that.
    /// </summary>
    public static int PrefixTypoDistance(string typed, string candidate)
    {
        if (typed == "") return 0;
        var (beforeLast, last, now) = (new int[candidate.Length + 1], new int[candidate.Length + 1], new int[candidate.Length + 1]);
        for (int j = 0; j <= candidate.Length; j++) last[j] = j;
        for (int i = 1; i <= typed.Length; i++)
        {
            now[0] = i;
            char a = char.ToLowerInvariant(typed[i - 1]);
            for (int j = 1; j <= candidate.Length; j++)
            {
                char b = char.ToLowerInvariant(candidate[j - 1]);
                now[j] = Math.Min(Math.Min(last[j], now[j - 1]) + 1, last[j - 1] + (a == b ? 0 : 1));
                if (i > 1 && j > 1 && a == char.ToLowerInvariant(candidate[j - 2]) && b == char.ToLowerInvariant(typed[i - 2]))
                    now[j] = Math.Min(now[j], beforeLast[j - 2] + 1);
            }
            (beforeLast, last, now) = (last, now, beforeLast);
        }
        return last.Min();
    }
}
