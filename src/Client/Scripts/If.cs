/*
 * Comparison rules for the conditions and the counter: one Compare orders values through a
 * comparer, the other matches texts, and both take the kind of comparison from an enum.
 */
namespace Everglow.Scripts;

/// <summary>How conditions compare.</summary>
public static class If
{
    public enum CompareType { EqualTo, NotEqualTo, GreaterThan, LessThan, GreaterThanOrEqualTo, LessThanOrEqualTo }
    public enum StringCompareType { Equals, ExactlyEquals, NotEquals, Contains, NotContains, StartsWith, EndsWith }

    public enum QuestStatus
    {
        QuestComplete, QuestAccepted, QuestAcceptedOrComplete, NotComplete, NotAccepted, NotAcceptedAndNotComplete,
        QuestAcceptedAndReadyForTurnIn, QuestAcceptedButNotReadyForTurnIn,
    }

    public static bool Compare<T>(T value, T valueToCompareAgainst, CompareType compareType, IComparer<T>? comparer = null)
    {
        // The cases below use only the sign of this order. Under the default comparer false lies
        // below true, and a float NaN equals itself and lies below other numbers.
        int order = (comparer ?? Comparer<T>.Default).Compare(value, valueToCompareAgainst);
        return compareType switch
        {
            CompareType.EqualTo => order == 0,
            CompareType.NotEqualTo => order != 0,
            CompareType.GreaterThan => order > 0,
            CompareType.LessThan => order < 0,
            CompareType.GreaterThanOrEqualTo => order >= 0,
            CompareType.LessThanOrEqualTo => order <= 0,
            _ => throw new ArgumentOutOfRangeException(nameof(compareType)),
        };
    }

    /// <summary>
    /// Only ExactlyEquals heeds case: "Key" and "key" satisfy Equals but not ExactlyEquals. Both
    /// texts must be non-null, since methods are called on value and Contains throws on a null
    /// argument. An unknown kind gives false here, whereas the other overload throws.
    /// </summary>
    public static bool Compare(string value, string required, StringCompareType compareType)
    {
        const StringComparison AnyCase = StringComparison.OrdinalIgnoreCase;
        return compareType switch
        {
            StringCompareType.Equals => value.Equals(required, AnyCase),
            StringCompareType.ExactlyEquals => value == required,
            StringCompareType.NotEquals => !value.Equals(required, AnyCase),
            StringCompareType.Contains => value.Contains(required, AnyCase),
            StringCompareType.NotContains => !value.Contains(required, AnyCase),
            StringCompareType.StartsWith => value.StartsWith(required, AnyCase),
            StringCompareType.EndsWith => value.EndsWith(required, AnyCase),
            _ => false,
        };
    }
}
