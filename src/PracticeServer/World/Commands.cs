using System.Globalization;

namespace Everglow.PracticeServer;

/// <summary>Typed commands that belong to no other area.</summary>
static class Commands
{
    const int LongestName = 40, LongestReason = 400;

    /// <summary>What players can report somebody for, as the game's window numbers and names it.</summary>
    static readonly string[] offences = ["Abusive / Language", "Stalking / Harassing", "Scamming / Phishing", "Botting / Hacking"];

    [Command("time")]
    static void Time(GameWorld world, Hero hero, Request request) =>
        Talking.Notice(hero, $"It is evening. The clock says {DateTime.UtcNow:HH:mm}, but the clock is new here.");

    [Command("who")]
    static void Who(GameWorld world, Hero hero, Request request)
    {
        GameLine about = "About: ";
        string gap = "";
        foreach (var other in world.Heroes.Values)
        {
            about.AppendLiteral(gap);
            about.AppendFormatted(other.Name);
            about.AppendLiteral($" ({other.Area?.Map.DisplayName})");
            gap = ", ";
        }
        Talking.Notice(hero, about);
    }

    /// <summary>Lists the commands that the client handles itself, the emotes, and the commands of this world.</summary>
    [Command("help")]
    static void Help(GameWorld world, Hero hero, Request request)
    {
        static string Words(IEnumerable<string> all) => string.Join(" ", all.Select(one => "/" + one.TrimStart('/')));
        var (emotes, commands) = (world.Data.Chat.emotes, world.Data.Chat.commands);
        var here = commands.Where(c => c.cat == "Practice" && c.access <= hero.Access);
        Talking.Notice(hero, "Talk: /w /r /p /g /s /ignore\nTravel: /join /goto /summon /house\n"
            + $"Move: {Words(emotes.Select(e => e.slashCommand))}\nHere: {Words(here.Select(c => c.name))}");
    }

    [Command("roll")]
    static void Roll(GameWorld world, Hero hero, Request request)
    {
        int sides = request.Int(0) is > 1 and var wanted ? Math.Min(wanted, 1_000_000) : 6;
        Talking.Announce(hero, $"{hero.Name} rolls {Random.Shared.Next(1, sides + 1)} of {sides}.");
    }

    /// <summary>The name of the other player, the number of the offence, and what happened.</summary>
    [Command("report")]
    static void Report(GameWorld world, Hero hero, Request request)
    {
        string offence = offences.ElementAtOrDefault(request.Int(1, -1)) ?? "something else";
        world.Log.Say($"{hero.Name} reports {Quote(request.Text(0), LongestName)} for {offence}: {Quote(request.Text(2), LongestReason)}");
        Talking.Notice(hero, "Thank you. Marla will have a word with them.");
    }

    /// <summary>Words of a player as one piece of a line, which can neither end it nor look like the rest of it.</summary>
    static string Quote(string words, int longest)
    {
        string text = new([.. words.Select(letter => letter == '"' ? '\'' : IsPlain(letter) ? letter : ' ')]);
        return $"\"{(text.Length > longest ? text[..longest] + "..." : text)}\"";
    }

    static bool IsPlain(char letter) => !char.IsControl(letter) && char.GetUnicodeCategory(letter)
        is not (UnicodeCategory.LineSeparator or UnicodeCategory.ParagraphSeparator or UnicodeCategory.Format);
}
