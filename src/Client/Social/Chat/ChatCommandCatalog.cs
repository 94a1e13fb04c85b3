/*
 * Keeps the chat commands that can be suggested, with their parameters, categories and access
 * levels, and counts how often the player uses them. The static constructor registers the client's
 * commands, and AddServerCommands adds those of the server under names that are still free. Names
 * and aliases lead to one shared ChatCommandSpec in Commands, whatever their case. The server's
 * keys are remembered in serverKeys, so that ClearServerCommands can take them out at the end of a
 * visit and leave the client's commands in place. The usage counts are separate from this: they
 * are read from Store once and written back after a recorded use.
 */
using Everglow.Engine.Platform;
using Everglow.Entities;

namespace Everglow.Social;

/// <summary>All chat commands: those of the client, and those that the server adds for the player.</summary>
public static class ChatCommandCatalog
{
    public const string ChatCategory = "Chat", EmotesCategory = "Emotes", OtherCategory = "Other", UsagePrefsKey = "ChatCommandUsage";
    public const string PartyGroup = "Party", PlayersInZoneGroup = "Players In Zone", GuildGroup = "Guild", FriendsGroup = "Friends";

    /// <summary>
    /// The position in categoryOrder is the rank of a category, so the order of registration
    /// decides how categories are sorted. serverKeys holds the names and aliases that were really
    /// added for the server.
    /// </summary>
    static readonly List<string> categoryOrder = [], serverKeys = [];
    static readonly string[] BanDurations = ["1", "12", "24", "48", "168"];
    static readonly string[] ReloadTypes = ["apop", "dialog", "assetbundle", "faction", "item", "map", "monster", "quest", "shop"];

    // The values of parameters for which the server sends no list.
    static readonly Dictionary<string, string[]> ServerParamOptions = new(StringComparer.OrdinalIgnoreCase)
    {
        ["boost/type"] = ["cp", "rep", "exp", "gold", "all"],
        ["mute/duration"] = BanDurations,
        ["ban/duration"] = BanDurations,
        ["loot/rarity"] = ["0", "1", "2", "3", "4", "5"],
        ["dbagro/agro"] = ["0", "1"],
        ["dbstaff/staff"] = ["0", "1"],
        ["dbmapgen/sub"] = ["patrol on", "patrol off"],
        ["taskreset/period"] = ["daily", "weekly", "all"],
        ["dbreload/type"] = ReloadTypes,
        ["dbreloadall/type"] = ReloadTypes,
        ["qreset/questID"] = ["all"],
    };
    /// <summary>
    /// Keyed like the options above, by command and parameter. Read consults it when the server's
    /// own data names no source.
    /// </summary>
    static readonly Dictionary<string, ParamSource> ServerParamSources = new(StringComparer.OrdinalIgnoreCase)
    {
        ["tfer/mapname"] = ParamSource.KnownMap, ["reload/mapname"] = ParamSource.KnownMap, ["killmap/mapname"] = ParamSource.KnownMap,
    };

    /// <summary>
    /// Null until LoadUsage has run; from then on this is the working copy, and Store is written
    /// from it.
    /// </summary>
    static OrderedDictionary<string, int>? commandUsage;

    /// <summary>By name and by alias.</summary>
    public static Dictionary<string, ChatCommandSpec> Commands { get; } = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>
    /// The order of these calls matters: the first use of a category fixes its rank, here Chat 0,
    /// Party 1, Social 2, Utility 3, Quest 4 and Misc 5. The first of the words is the command's
    /// name, the others are its aliases.
    /// </summary>
    static ChatCommandCatalog()
    {
        Visit.AtEnd(ClearServerCommands);
        Add(ChatCategory, "whisper w", "Whisper a player; stays on them until /s.",
            [new("player", "Who to whisper to", Source: ParamSource.WhisperTarget),
                new("message", "What to say", Required: false, Variadic: true)]);
        Add(ChatCategory, "party p", "Switch to party chat, or send it one message.",
            [new("message", "What to say", Required: false, Variadic: true)]);
        Add(ChatCategory, "guild g", "Switch to guild chat, or send it one message.",
            [new("message", "What to say", Required: false, Variadic: true)]);
        Add(ChatCategory, "r", "Lock chat onto the last player you whispered with, until /s.");
        Add(ChatCategory, "say s", "Talk in the zone; leaves party/guild/whisper.",
            [new("message", "What to say", Required: false, Variadic: true)]);
        // The category is the text "Party", which has the same value as PartyGroup.
        Add("Party", "partyinvite pi pinvite", "Invite a player to your party.",
            [new("player", "Who to invite", Source: ParamSource.PartyInvite, SupportsQuoting: false)]);
        Add("Party", "partyleave pl pleave", "Leave your current party.");
        Add("Party", "partykick pk pkick", "Kick a party member. Leader only.",
            [new("player", "Who to kick", Source: ParamSource.PartyMember)]);
        Add("Party", "partypromote pp ppromote", "Make a member party leader. Leader only.",
            [new("player", "Who to promote", Source: ParamSource.PartyMember)]);
        Add("Social", "gc", "Create a guild.", [new("name", "Name for the new guild", Variadic: true)]);
        Add("Social", "gi", "Invite a player to your guild.", [new("player", "Who to invite", Source: ParamSource.GuildInvite)]);
        Add("Social", "fi", "Send a friend request.", [new("player", "Who to send the request to", Source: ParamSource.FriendInvite)]);
        Add("Social", "fd", "Remove a player from your friends list.", [new("player", "Who to remove", Source: ParamSource.Friend)]);
        Add("Social", "ignore", "Hide chat messages from a player.", [new("player", "Who to ignore", Source: ParamSource.PlayerInZone)]);
        Add("Social", "unignore", "Stop ignoring a player.", [new("player", "Who to stop ignoring", Source: ParamSource.IgnoreList)]);
        Add("Social", "ignorelist", "Show your ignore list.", submits: true);
        Add("Social", "report", "Open the report dialog for a player.",
            [new("player", "Who you're reporting", Variadic: true, Source: ParamSource.PlayerInZone, SupportsQuoting: false)]);
        Add("Social", "goto", "Teleport to another player.", [new("player", "Who to teleport to", Source: ParamSource.PlayerInZone)]);
        Add("Social", "summon", "Invite a player to your current location.",
            [new("player", "Who to invite", Source: ParamSource.PlayerInZone)]);
        Add("Social", "house", "House commands.", [new("args", "House subcommand", Required: false, Variadic: true)]);
        Add("Utility", "help", "List available commands.", submits: true);
        Add("Utility", "iap", "Open the shop.");
        Add("Utility", "screenshot", "Toggle screenshot mode.");
        Add("Utility", "logout", "Log out of the game.");
        Add("Utility", "cell", "Move to a different cell in the current map.",
            [new("cell", "Cell to move to", Source: ParamSource.CellInArea),
                new("pad", "Spawn point in that cell", Required: false, Source: ParamSource.PadInCell)]);
        Add("Utility", "join", "Travel to a different map.", [new("map", "Map to travel to", Source: ParamSource.KnownMap)]);
        Add("Utility", "nchar", "Open the new character screen.");
        Add("Utility", "charedit", "Open character customization.");
        Add("Quest", "questinfo qsinfo", "Show info for your currently tracked quest.");
        Add("Quest", "sagainfo", "Show info for your currently tracked saga.", submits: true);
        Add("Quest", "qabandon", "Abandon one of your own quests.", [new("questID", "Quest to abandon", Type: ParamType.Integer)]);
        Add("Quest", "resetsaga restartsaga sagarestart", "Reset your progress on a saga.",
            [new("storyID", "Saga to restart", Type: ParamType.Integer)]);
        Add("Misc", "die", "Respawn, or kill your target if alive.");
        Add("Misc", "music", "Play a soundtrack by ID.", [new("trackID", "Soundtrack ID", Type: ParamType.Integer)]);
        Add("Misc", "stopmusic", "Stop the current background music.");
        Add("Misc", "lang", "Set your client language.", [new("code", "Language code")]);
        Add("Misc", "cls", "Clear the chat window.", submits: true);
        // The slot has its choices listed here, while the emote gets them through its source.
        Add("Misc", "setemote", "Bind an emote to a custom emote key.",
            [new("slot", "Custom emote slot, 1-5", Type: ParamType.Integer, Options: ["1", "2", "3", "4", "5"]),
                new("emote", "Emote to assign", Source: ParamSource.Emote)]);
        Add("Misc", "mondrops mondropinfo", "Show the drop table of your targeted monster.");
        Add("Misc", "hairshop", "Open a hair shop by ID.", [new("shopID", "Shop ID to open", Type: ParamType.Integer)]);
        Add("Misc", "getitemsponsors", "Look up sponsors for an item.", [new("itemID", "Item ID", Type: ParamType.Integer)]);
        Add("Misc", "getplayertitles", "Fetch your available player titles.");
        Add("Misc", "saveplayertitle", "Save your equipped player title.", [new("title", "Title to equip", Variadic: true)]);
    }

    /// <summary>
    /// Registers one command of the client. "partyinvite pi pinvite" gives a spec named partyinvite
    /// that is also found under pi and pinvite.
    /// </summary>
    static void Add(string category, string words, string description, ChatParam[]? parameters = null, bool submits = false)
    {
        string[] names = words.Split(' ');
        // The access level comes from the handler of the first word; aliases are not looked up.
        // Without such a handler the command is open to everyone, so renaming a command here
        // without its handler would lose its level.
        int access = UIChatActions.Handlers.TryGetValue(names[0], out var own) ? own.Rule.Access : Access.Everyone;
        var spec = new ChatCommandSpec(names[0], description, access, parameters ?? []) { Category = category, SubmitOnSelect = submits };
        RegisterCategory(category);
        // The indexer overwrites, so a word given to two commands would belong to the later one.
        foreach (string name in names) Commands[name] = spec;
    }

    /// <summary>
    /// An empty category gets no place in the order; CategoryOf reports it as OtherCategory
    /// instead.
    /// </summary>
    static void RegisterCategory(string? category)
    {
        if (!string.IsNullOrEmpty(category) && !categoryOrder.Contains(category)) categoryOrder.Add(category);
    }

    /// <summary>Adds the server's commands. Those that are known already are kept.</summary>
    public static void AddServerCommands(IEnumerable<ServerCommandData?> commands)
    {
        foreach (var data in commands)
        {
            // Skips entries without a name, and those whose name is already a name or an alias.
            // Their aliases are then not added either.
            if (data?.name is not { Length: > 0 } name || Commands.ContainsKey(name)) continue;
            // OfType also drops null entries from the list of parameters.
            var parameters = (data.prms ?? []).OfType<ServerParamData>().Select(parameter => Read(name, parameter));
            var spec = new ChatCommandSpec(name, data.desc ?? "", data.access, [.. parameters])
            {
                Category = data.cat ?? "",
                SubmitOnSelect = data.submit,
                SendsTarget = data.tgt,
            };
            RegisterCategory(data.cat);
            // An alias that is taken stays with its present command: if the server sends "zone"
            // with the aliases "z" and "p", then "p" remains party. Just the keys that TryAdd
            // accepted are recorded, since clearing would otherwise remove commands of the client.
            foreach (string? key in (string?[])[name, .. data.aliases ?? []])
                if (!string.IsNullOrEmpty(key) && Commands.TryAdd(key, spec)) serverKeys.Add(key);
        }
    }

    /// <summary>
    /// Builds a parameter from the server's data and fills gaps from the two tables above. For the
    /// command "mute" and the parameter "duration" the key is "mute/duration", which yields the
    /// options 1, 12, 24, 48 and 168.
    /// </summary>
    static ChatParam Read(string command, ServerParamData data)
    {
        string key = $"{command}/{data.name}";
        // Text that is missing, unknown or a number without a member becomes None. Upper and lower
        // case must match the member's name.
        var source = Member(data.src, ParamSource.None);
        // What the server says goes first; "tfer/mapname" becomes KnownMap here if it said nothing
        // usable.
        if (source == ParamSource.None) source = ServerParamSources.GetValueOrDefault(key);
        string[] options = ServerParamOptions.GetValueOrDefault(key, []);
        // One option with a space turns quoting off, even if the server asks for it: "patrol on"
        // does so for "dbmapgen/sub".
        bool quotes = data.quote && !Array.Exists(options, option => option.Contains(' '));
        return new(data.name ?? "", data.desc ?? "", data.req, data.var, source, Member(data.type, ParamType.Text), quotes, options);
    }

    /// <summary>The enum member of that name or number.</summary>
    static T Member<T>(string? text, T otherwise) where T : struct, Enum =>
        Enum.TryParse(text, out T value) && Enum.IsDefined(value) ? value : otherwise;

    /// <summary>
    /// The list is emptied along with the commands, so the next AddServerCommands starts from the
    /// client's commands alone.
    /// </summary>
    public static void ClearServerCommands()
    {
        foreach (string key in serverKeys) Commands.Remove(key);
        serverKeys.Clear();
    }

    /// <summary>
    /// A name that is not in Commands counts as an emote. A known command without a category
    /// belongs to OtherCategory.
    /// </summary>
    public static string CategoryOf(string command) =>
        !Commands.TryGetValue(command, out var spec) ? EmotesCategory : spec.Category == "" ? OtherCategory : spec.Category;

    /// <summary>The position of a category among the others; emotes come last.</summary>
    public static int CategoryRank(string category)
    {
        // An unregistered category, OtherCategory among them, ranks at int.MaxValue - 1: behind
        // the registered ones and just before the emotes.
        int rank = categoryOrder.IndexOf(category);
        return rank >= 0 ? rank : category == EmotesCategory ? int.MaxValue : int.MaxValue - 1;
    }

    /// <summary>
    /// Levels up to Everyone need no player. Higher ones are refused as long as there is no main
    /// player.
    /// </summary>
    public static bool HasAccess(int requiredAccess) =>
        requiredAccess <= Access.Everyone || Entity.mainPlayer is { } player && player.hasAccess(requiredAccess);

    /// <summary>How many times the player has used each command.</summary>
    public static OrderedDictionary<string, int> LoadUsage()
    {
        // Later calls return the same dictionary, so a change made by RecordCommandUsage shows up
        // without reading the store again.
        if (commandUsage != null) return commandUsage;
        commandUsage = new(StringComparer.OrdinalIgnoreCase);
        // The stored text has the form "help:3,join:1". Pieces without a name, without exactly one
        // colon or without a whole number are passed over: "help:3,who,w:x" yields help alone.
        // Empty text yields no entries. If a name occurs twice, the later count stands.
        foreach (string piece in (Store.GetText(UsagePrefsKey) ?? "").Split(','))
            if (piece.Split(':') is [{ Length: > 0 } name, var count] && int.TryParse(count, out int number)) commandUsage[name] = number;
        return commandUsage;
    }

    /// <summary>
    /// Adds one use and saves the counts at once. The name must contain neither a comma nor a
    /// colon, as these separate the entries in the stored text.
    /// </summary>
    public static void RecordCommandUsage(string name)
    {
        if (name == "") return;
        var usage = LoadUsage();
        // A command that was not used before starts from 0 and so gets 1.
        usage[name] = usage.GetValueOrDefault(name) + 1;
        Store.SetText(UsagePrefsKey, string.Join(',', usage.Select(entry => $"{entry.Key}:{entry.Value}")));
        Store.Save();
    }

    /// <summary>
    /// Equal counts are ordered by name, which keeps the result stable. With join 5, help 5 and fi
    /// 2, a count of 2 gives help, then join. If fewer commands were used than asked for, the list
    /// is shorter.
    /// </summary>
    public static List<string> GetTopUsedCommands(int count) =>
        [.. LoadUsage().OrderByDescending(entry => entry.Value).ThenBy(entry => entry.Key, StringComparer.OrdinalIgnoreCase)
            .Take(count).Select(entry => entry.Key)];
}
