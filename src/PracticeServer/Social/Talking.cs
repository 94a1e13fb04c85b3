namespace Everglow.PracticeServer;

/// <summary>Chat lines and emotes.</summary>
static class Talking
{
    const int LongestLine = 400;

    public static void Notice(Hero hero, GameLine line) => hero.Send(Line(line, "server"));

    /// <summary>Tells everybody in a hero's cell.</summary>
    public static void Announce(Hero hero, GameLine line) => hero.Area?.TellCell(hero.Frame, Line(line, "server"));

    /// <summary>Tells a player why something is not possible.</summary>
    public static void Warn(Hero hero, GameLine line) => hero.Send(Line(line, "warning"));

    static JObject Line(GameLine line, string channel)
    {
        var message = Line(line.ToString(), "", channel, 0, false);
        if (line.Filled.Count > 0) message["filled"] = line.Filled;
        return message;
    }

    static JObject Line(string text, string name, string channel, int id, bool staff) => new()
    {
        ["Cmd"] = "chatm", ["msg"] = text, ["Name"] = name, ["channel"] = channel, ["ID"] = id, ["isStaff"] = staff
    };

    /// <summary>A message on a channel; a whisper also has a recipient.</summary>
    [Request("message")]
    static void Say(GameWorld world, Hero hero, Request request)
    {
        string text = new string([.. request.Text(0).Where(c => !char.IsControl(c))]).Trim();
        if (text.Length == 0 || hero.Area == null) return;
        Say(world, hero, text.Length > LongestLine ? text[..LongestLine] : text, request.Text(1), request.Text(2));
        Tasks.Progress(world, hero, TaskKind.Chat, 0);
    }

    public static void Say(GameWorld world, Hero hero, string text, string channel = "zone", string to = "")
    {
        var line = Line(text, hero.Name, channel, hero.Uid, hero.IsStaff);
        switch (channel)
        {
            case "whisper":
                if (world.Find(to) is not { } other || !other.Preferences["Whisper"] && !hero.IsStaff)
                {
                    var refusal = Line($"{to} cannot hear you.", "warning");
                    // After a mistyped name the next line is for everybody. It is not while somebody is only away.
                    if (world.Accounts.IsFree(to)) refusal["tName"] = to;
                    hero.Send(refusal);
                    return;
                }
                line["tName"] = other.Name;
                hero.Send(line);
                if (other != hero) other.Send(line);
                world.Companions.Heard(hero, text, channel, other);
                break;
            case "party":
                foreach (var member in hero.Party?.Members ?? [hero]) member.Send(line);
                world.Companions.Heard(hero, text, channel, null);
                break;
            case "guild":
                if (hero.Guild is { } guild) guild.Tell(line);
                else Warn(hero, "You are not in a guild.");
                break;
            default:
                line["channel"] = "zone";
                hero.Area?.Tell(line);
                world.Companions.Heard(hero, text, "zone", null);
                break;
        }
    }

    [Request("emotea")]
    static void Emote(GameWorld world, Hero hero, Request request) => Emote(world, hero, request.Text(0));

    public static void Emote(GameWorld world, Hero hero, string name)
    {
        if (name.Length >= 40) return;
        bool goesOn = world.Data.Chat.emotes.Any(emote => emote.loopForever && emote.animationState == name);
        hero.Pose = goesOn && (hero.DirectionX, hero.DirectionY) == (0, 0) ? (name, WorldClock.Now) : null;
        hero.Area?.TellCell(hero.Frame, Pose(hero, name));
    }

    static JObject Pose(Hero hero, string name) => new() { ["Cmd"] = "emotea", ["strEmote"] = name, ["userID"] = hero.Uid };

    /// <summary>Tells somebody who has just arrived who dances or rests there.</summary>
    public static void TellPoses(Hero arrived)
    {
        foreach (var hero in arrived.Area?.In(arrived.Frame) ?? [])
            if (hero != arrived && hero is { Condition: Condition.Alive, Pose: { } pose } && hero.LastFight < pose.At)
                arrived.Send(Pose(hero, pose.Name));
    }
}
