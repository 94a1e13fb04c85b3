namespace Everglow.Entities;

/// <summary>What rank a number of points reaches, and how far it is to the next.</summary>
public sealed class Rank
{
    public static IReadOnlyList<int> ClassLevels { get; } = [50, 100, 200, 400, 600, 900, 1300, 1700, 2300];

    readonly IReadOnlyList<int> rankLevels;

    public Rank(int points, IReadOnlyList<int> levels)
    {
        rankLevels = levels;
        setRank(points);
    }

    /// <summary>The rank of a class.</summary>
    public Rank(int points) : this(points, ClassLevels) { }

    public int rankVal { get; private set; }
    public string rankString { get; private set; } = "";
    /// <summary>The points that were last set.</summary>
    public int rawValue { get; private set; }
    /// <summary>The points between this rank and the next; 0 at the highest.</summary>
    public int toNextRank { get; set; }
    /// <summary>The points since this rank was reached; 0 at the highest.</summary>
    public int currentVal { get; private set; }

    public static int GetRank(int points) => new Rank(points).rankVal;

    public bool isMaxRank() => rankVal > rankLevels.Count;
    public int maxValue() => rankLevels[^1];
    public int getRank() => rankVal;
    public string getRankString() => rankString;

    public void setRank(int points)
    {
        (rawValue, rankVal) = (points, 1);
        while (rankVal <= rankLevels.Count && points >= rankLevels[rankVal - 1]) rankVal++;
        rankString = rankVal.ToString();
        int reached = rankVal == 1 ? 0 : rankLevels[rankVal - 2];
        (toNextRank, currentVal) = isMaxRank() ? (0, 0) : (rankLevels[rankVal - 1] - reached, points - reached);
    }

    public string getProgressToRank()
    {
        if (isMaxRank()) return $"Rank {rankVal} (MAX)";
        setRank(rawValue);
        return $"Rank {rankVal} : {currentVal} / {toNextRank} ({MathF.Floor(getProgressPercent() * 100)}%)";
    }

    public float getProgressPercent() => toNextRank < 1 ? 1 : (float)currentVal / toNextRank;
}
