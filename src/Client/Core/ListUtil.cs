namespace Everglow.Core;

/// <summary>How the next entry of a list is picked.</summary>
public enum ListSelectionMode { Random, Shuffle, Sequential }

/// <summary>Picks entries from lists; the caller keeps the last pick, which begins at -1.</summary>
public static class ListUtil
{
    public static int GetNextIndex(int count, ListSelectionMode mode, ref int lastPickedIndex)
    {
        bool wasInside = lastPickedIndex >= 0 && lastPickedIndex < count;
        return lastPickedIndex = count switch
        {
            < 1 => -1,
            1 => 0,
            _ when mode == ListSelectionMode.Sequential => (lastPickedIndex + 1) % count,
            // Never the same twice in a row.
            _ when mode == ListSelectionMode.Shuffle && wasInside =>
                Random.Shared.Next(count - 1) is var pick && pick >= lastPickedIndex ? pick + 1 : pick,
            _ => Random.Shared.Next(count),
        };
    }

    public static T? GetNext<T>(IReadOnlyList<T>? list, ListSelectionMode mode, ref int lastPickedIndex)
    {
        int pick = GetNextIndex(list?.Count ?? 0, mode, ref lastPickedIndex);
        return pick < 0 ? default : list![pick];
    }
}
