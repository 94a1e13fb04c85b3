using System.Text;
using System.Text.RegularExpressions;

namespace Everglow.PracticeServer;

/// <summary>
/// The web address that controls the faults: "practice/trouble?split=1&amp;delay=200", or a
/// single action such as "?kick=Nora&amp;text=Bye".
/// </summary>
/// <remarks>Only posts count: with them browsers always tell from which page they come.</remarks>
sealed class TroubleAddress(GameWorld world)
{
    public void Map(WebServices services)
    {
        services.Post("/practice/trouble", Answer);
        services.Post("/game/practice/trouble", Answer);
    }

    /// <summary>Sets switches and performs actions; returns what it does not understand.</summary>
    public List<string> Make(string query)
    {
        var now = world.Trouble.Set(query);
        now.Remove("text", out string? text);
        now.Remove("player", out string? player);
        now.Remove("times", out string? times);
        return [.. now.Where(n => !Do(n.Key.ToLowerInvariant(), n.Value, text, player, Count(times, 1)))
            .Select(n => $"{n.Key}={n.Value}")];
    }

    async Task Answer(Exchange exchange)
    {
        var unknown = await world.Clock.Ask(() => Make(exchange.QueryText));
        var answer = world.Trouble.Describe();
        if (unknown.Count > 0)
        {
            exchange.Status = 400;
            answer["unknown"] = string.Join(", ", unknown);
        }
        exchange.Json(answer);
    }

    bool Do(string what, string value, string? text, string? player, int times)
    {
        switch (what)
        {
            case "reset": foreach (var hero in Whom(value)) hero.Line!.Reset(); return true;
            case "close": foreach (var hero in Whom(value)) hero.Line!.Finish(); return true;
            case "kick":
                foreach (var hero in Whom(value)) world.Kick(hero.Line!, text ?? "The lamp needs you to take a break.");
                return true;
            case "unknown":
                foreach (var hero in Whom(value)) hero.Send(new JObject { ["Cmd"] = "practiceNonsense", ["answer"] = 42 });
                return true;
            case "garbage": foreach (var hero in Whom(value)) hero.Line!.Send("{\"Cmd\":\"chatm\",\"msg\":[[{\0"u8.ToArray()); return true;
            case "send":
                byte[] messages = Encoding.UTF8.GetBytes(string.Concat(Enumerable.Repeat(Spread(value) + '\0', times)));
                foreach (var hero in Whom(player ?? "*")) hero.Line!.Send(messages);
                return true;
            case "burst": foreach (var hero in Whom(player ?? "*")) Burst(hero, Math.Min(Count(value, 10_000), 100_000)); return true;
            case "pace": world.Clock.SetPace(Count(value, 100) / 100.0); return true;
            case "spar": foreach (var hero in Whom(player ?? "*")) Sparring.Face(world, hero, Count(value, 0)); return true;
            case "strike": return Whom(player ?? "*").TrueForAll(hero => Sparring.Strike(world, hero, value));
            case "help":
                int helpers = int.TryParse(value, out int wanted) ? Math.Clamp(wanted, 0, 50) : 9;
                foreach (var hero in Whom(player ?? "*").Take(1)) world.Strangers.Help(hero, helpers);
                return true;
            case "crowd": world.Strangers.Crowd(int.TryParse(value, out int people) ? Math.Clamp(people, 0, 500) : 60); return true;
            default: return false;
        }
    }

    static int Count(string? text, int otherwise) => int.TryParse(text, out int n) ? Math.Clamp(n, 1, 4_000_000) : otherwise;

    /// <summary>Expands "((3:ab))" to "ababab", so that a short address can send a long message.</summary>
    static string Spread(string text) => Regex.Replace(text, @"\(\((\d+):(.*?)\)\)", m =>
        string.Concat(Enumerable.Repeat(m.Groups[2].Value, Count(m.Groups[1].Value, 1))));

    List<Hero> Whom(string name) => [.. world.Heroes.Values.Where(h => h.Line != null
        && (name is "*" or "1" or "" || h.Name.Equals(name, StringComparison.OrdinalIgnoreCase)))];

    /// <summary>Sends many movements of a companion at once; the last one contains its real position.</summary>
    void Burst(Hero hero, int count)
    {
        var walker = world.Companions.First;
        var messages = new StringBuilder(count * 110);
        for (int i = 1; i <= count; i++)
        {
            var (x, way) = i == count ? (walker.X, 0) : (walker.X + MathF.Sin(i * 0.01f), 1);
            messages.Append($$"""
                {"Cmd":"movement","PlayerID":{{walker.Uid}},"position":{"x":{{x}},"y":{{walker.Y}}},
                "direction":{"x":{{way}},"y":0},"speed":1}
                """).Append('\0');
        }
        hero.Line!.Send(Encoding.UTF8.GetBytes(messages.ToString()));
    }
}
