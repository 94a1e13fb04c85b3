using System.Security.Cryptography;
using System.Text;
using Everglow.Entities;

namespace Everglow.Scripts;

/// <summary>Which hints this hero has had today, by the server's clock, also in earlier games.</summary>
static class HintsOfToday
{
    const int MarkLength = 12, Most = 500;

    static string Key => $"HintsOfToday_{Entity.myPlayerData.Info?.CharID}";

    /// <returns>Whether the hint is new today. From now on it is not.</returns>
    public static bool Add(string hint)
    {
        string today = $"{ServerTime.Now:yyyy-MM-dd}";
        string mark = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(hint)))[..MarkLength];
        string[] had = ServerStore.GetText(Key).Split(' ');
        if (had[0] != today) had = [today];
        if (had.Contains(mark)) return false;
        if (had.Length > Most) return true;
        ServerStore.SetText(Key, string.Join(' ', [.. had, mark]));
        return true;
    }
}
