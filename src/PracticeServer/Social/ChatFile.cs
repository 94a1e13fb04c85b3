namespace Everglow.PracticeServer;

/// <summary>All of "chat.json".</summary>
sealed record ChatFile(string about, string motd, Character[] companions, Dictionary<string, Act[]> acts, Moment[] moments, Emote[] emotes,
    Command[] commands) : Entry;

/// <summary>A companion, with all lines that it says.</summary>
sealed record Character(int uid, string Name, string strGender, int intLevel, int classItem, int HairID, int SkinColor, int HairColor,
    int EyeColor, int BaseColor, int TrimColor, int AccessoryColor, Dictionary<EquipSpot, int> equips, string title, Stand stand,
    string voice, string[] greet, string[] idle, Answer[] answers, string[] fight, string[] fallback, string[] greetForest,
    string[]? advice, string[] afterwards)
{
    /// <summary>The lines that one of its steps refers to by name.</summary>
    public string[]? Lines(string name) => name switch
    {
        "greet" => greet, "idle" => idle, "fight" => fight, "fallback" => fallback, "greetForest" => greetForest, "advice" => advice,
        "afterwards" => afterwards, _ => null
    };
}

sealed record Stand(string map, string Frame, float x, float y);
sealed record Answer(string[] words, string[] say, string? @do);

/// <summary>One step of a companion's behaviour; 'walk' is a place or "stand", 'fight' is a list of monsters or "$asker".</summary>
sealed record Act(string? emotea, int? waitMs, JToken? walk, string? pa, string? pi, string? when, string? say, string[]? area,
    string[]? cell, int? afterMs, JToken? fight, int? forMs, int? pvpTeam, float? power, float? stopAtHealth, bool? withParty,
    string? addFriend);

/// <summary>When companions do something by themselves; 'restMs' is how long they then let the same moment pass.</summary>
sealed record Moment(string when, string who, int? afterMs, int? restMs, Act[] @do);
sealed record Emote(string slashCommand, string animationState, bool loopForever, int loops);
sealed record Command(string name, string desc, int access, string cat, string[] aliases, bool submit, CommandWord[] prms,
    bool tgt) : Entry;
sealed record CommandWord(string name, string desc, bool req, bool var, string src, string type, bool quote);
