using System.Text.RegularExpressions;
using Everglow.Entities;
using Everglow.World;

namespace Everglow.Story;

/// <summary>Fills in what texts of dialogs and quests say about the player and the day, such as "@name".</summary>
public static partial class StringReplace
{
    static readonly (string Token, Func<string> Value)[] Replacements = Sorted(
    [
        ("@name", static () => Util.PlainName(SessionState.LoginData?.account?.unm ?? Entity.mainPlayer?.Name)),
        ("@level", static () => Number(Entity.mainPlayer?.Level)),
        ("@he", static () => For("he", "she")), ("@He", static () => For("He", "She")), ("@him", static () => For("him", "her")),
        ("@his", static () => For("his", "hers")), ("@His", static () => For("His", "Hers")),
        ("@himself", static () => For("himself", "herself")), ("@alignment", static () => "good"), ("@Alignment", static () => "Good"),
        ("@class", static () => Entity.myPlayerData.playerInventory.GetClassName()),
        ("@classrank", static () => Entity.myPlayerData.playerInventory.getClassRank()),
        ("@gold", static () => Number(Entity.myPlayerData.Info?.Gold)), ("@gm", static () => Number(Entity.myPlayerData.Info?.Coins)),
        ("@member", static () => Entity.mainPlayer?.isMember() == true ? "a member" : "not a member"),
        ("@userid", static () => Number(Entity.mainPlayer?.ID)), ("@charid", static () => Number(Entity.mainPlayer?.ID)),
        ("@hometown", NotAvailable), ("@email", NotAvailable),
        ("@day", static () => DateTime.Now.DayOfWeek.ToString()), ("@date", GetCurrentDate),
        ("@server", static () => Game.serverName),
        ("@mapdisplayname", static () => Area.areaData?.DisplayName ?? ""), ("@map", static () => Area.areaData?.strMapName ?? ""),
        ("@cell", static () => Entity.mainPlayer?.Frame ?? ""), ("@mapinstance", static () => Area.areaData?.areaName ?? ""),
        ("@spawnpadid", NotAvailable), ("@npcid", NotAvailable), ("@warprogress", NotAvailable),
        ("@dad", static () => For("dad", "mom")), ("@Dad", static () => For("Dad", "Mom")),
        ("@click", static () => Platform.IsMobile ? "tap" : "click"), ("@Click", static () => Platform.IsMobile ? "Tap" : "Click"),
        ("@sir", static () => For("sir", "mam")), ("@Sir", static () => For("Sir", "Mam")),
        ("@M'Lord", static () => For("M'Lord", "M'Lady")),
    ]);

    /// <summary>The value of a variable of the map's scripts as a kind ("int", "string" ...), or null without one.</summary>
    public static Func<string, string, string?> Variable { get; set; } = static (_, _) => null;

    // The longest first, so that "@him" leaves "@himself" whole.
    static (string, Func<string>)[] Sorted((string Token, Func<string>)[] all) =>
        [.. all.OrderByDescending(static one => one.Token.Length)];

    /// <summary>
    /// Without a main player the comparison with Female fails, so the male form is used.
    /// </summary>
    static string For(string male, string female) => Entity.mainPlayer?.Gender == Player.genders.Female ? female : male;
    static string Number(int? value) => (value ?? 0).ToString();
    static string NotAvailable() => "not available";

    [GeneratedRegex(@"@(var|int|float|bool|string)\(([^)]*)\)")]
    private static partial Regex Variables();

    public static string Replace(string? repString)
    {
        if (string.IsNullOrEmpty(repString) || !repString.Contains('@')) return repString ?? "";
        // What the text may still grow by, shared by its variables; a text already at the limit or
        // above gets 0, not a negative number.
        int room = Math.Max(Util.LongestFilled - repString.Length, 0);
        string text = Variables().Replace(repString, found =>
        {
            string value = Util.Cut(ValueOf(found.Groups[1].Value, found.Groups[2].Value.Trim(), found.Value), found.Length + room);
            room -= value.Length - found.Length;
            return value;
        });
        foreach (var (token, value) in Replacements)
            if (text.Contains(token, StringComparison.Ordinal)) text = Util.Fill(text, token, value());
        return text;
    }

    /// <summary>
    /// An empty key shows the whole placeholder, so that the writer can find it in the text. An
    /// unknown variable gets the default of its kind, where "var", "int" and "float" share "0".
    /// </summary>
    static string ValueOf(string kind, string key, string whole) => key == "" ? $"(key not found: {whole})"
        : Variable(kind, key) ?? kind switch { "bool" => "False", "string" => "", _ => "0" };

    public static string GetCurrentDate()
    {
        var now = DateTime.Now;
        // 11 to 13 are tested before the last digit, which would give "11st"; 21 goes on to 21 %
        // 10 = 1 and becomes "21st".
        string suffix = now.Day is 11 or 12 or 13 ? "th" : (now.Day % 10) switch { 1 => "st", 2 => "nd", 3 => "rd", _ => "th" };
        return $"{now:dddd, MMMM} {now.Day}{suffix}, {now:yyyy}";
    }
}
