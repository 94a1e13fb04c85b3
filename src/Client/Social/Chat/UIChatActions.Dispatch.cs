using Everglow.Entities;
using Everglow.Figures;
using Everglow.Ui;

namespace Everglow.Social;

// Decides whether a line is text or a command, and sends or runs it.
public sealed partial class UIChatActions
{
    const int ChatAge = 13;
    internal const string NobodyToReplyTo = "You have nobody to reply to.";
    const string OnlyPhrases = "You can only send phrases from the list.";

    /// <summary>The phrase from the list that is being sent; null while the player's own words are.</summary>
    static string? phrase;

    /// <summary>The history of sent lines.</summary>
    [field: PerVisit] public static ChatHistory History { get; } = new();

    static void Warn(string text) => UIChat.sendMessage(text, "warning");
    static void Send(Request? request) => Tellum.Instance?.sendRequest(request);

    /// <summary>Whether a command contains a secret, which must neither be changed by the filter nor be stored.</summary>
    /// <param name="command">With or without its slash.</param>
    public static bool TakesSecret(string command) => NameOf(command) is "dpass" or "dlogin";

    /// <summary>
    /// Whether the scripts of downloaded maps may run a command. Of the server's own, they may run what everybody may: else a map
    /// could use the rights of staff who visit it.
    /// </summary>
    internal static bool IsForArchives(string command) => Handlers.TryGetValue(NameOf(command), out var own) ? own.Rule.ForArchives
        : !ChatCommandCatalog.Commands.TryGetValue(command.Trim('/'), out var spec) || spec.Access <= Access.Everyone;

    /// <summary>The command's own name, also for an alias.</summary>
    static string NameOf(string command)
    {
        string word = command.Trim('/');
        return (ChatCommandCatalog.Commands.GetValueOrDefault(word)?.Name ?? word).ToLowerInvariant();
    }

    /// <summary>Sends a line on a channel, or runs the command that it is.</summary>
    /// <param name="chatCmd">The channel or the typed command, with its slash; empty for the zone.</param>
    /// <param name="isTyped">Whether the player typed it, as opposed to the game.</param>
    public static void SendChatMessage(string? line, string chatCmd, bool isTyped = true)
    {
        string cmd = chatCmd.Trim('/').ToLowerInvariant();
        var emote = cmd == "" ? null : EmoteManager.Instance?.GetEmote(cmd);
        // Jumps and dialog buttons use this method too, but do not count as chatting.
        if (Entity.myPlayerData.Info is { IsGuest: true }
            && (isTyped || cmd == "" || ChatCommandCatalog.CategoryOf(cmd) == ChatCommandCatalog.ChatCategory))
        {
            OfferAccount();
            return;
        }
        line = line?.Trim() ?? "";
        if (line == "") return;
        if (isTyped && !TakesSecret(cmd)) History.Add(line);
        if (chatCmd == "")
        {
            HandlePlainTextOrChat(line);
            return;
        }
        string[] words = line.Split(' ');
        if (ChatCommandCatalog.Commands.TryGetValue(cmd, out var spec))
        {
            cmd = spec.Name.ToLowerInvariant();
            if (isTyped) ChatCommandCatalog.RecordCommandUsage(spec.Name);
            if (!ValidateParamTypes(spec, Rest(words))) return;
        }
        else if (emote != null && isTyped) ChatCommandCatalog.RecordCommandUsage(cmd);
        if (emote != null) Send(new RequestEmote(emote.animationState));
        else if (spec == null) Warn($"Unknown command: /{cmd}. Type /help to see available commands.");
        else Run(spec, cmd, words);
    }

    /// <summary>Sends a phrase from the list.</summary>
    /// <param name="prompt">The prompt of the channel.</param>
    public static void SendPhrase(string prompt, string text, string chatCmd)
    {
        phrase = text;
        SendChatMessage(prompt + text, chatCmd);
        phrase = null;
    }

    static void OfferAccount()
    {
        Warn("Guest Accounts are unable to use Chat features.  Please create an account to continue.");
        UIConfirmation.Ask("Guest Restricted", "Would you like to upgrade your guest account to a full account now?",
            "Yes", static () => UIManager.ChangeState("GuestUpgrade"), "No");
    }

    static void Run(ChatCommandSpec spec, string cmd, string[] words)
    {
        try
        {
            if (cmd.StartsWith("db", StringComparison.Ordinal)) ForwardDbCommand(cmd, words);
            else if (Handlers.TryGetValue(cmd, out var own))
            {
                if (!PlayerAccessLessThan(own.Rule.Access, own.Rule.Refusal)) own.Act(words);
            }
            else if (UIChat.CannedOnly && spec.TakesText && !IsChannelSwitchOnly(words)) Warn(OnlyPhrases);
            else Forward(cmd, words);
        }
        // A request's constructor throws if its values make no sense.
        catch (Exception error) when (error is ArgumentException or InvalidOperationException or FormatException)
        {
            Log.Warning($"/{cmd}: {error.Message}");
            Warn(error.Message);
        }
    }

    /// <summary>Lets the server carry out a command, with the player's target if it wants that.</summary>
    public static void Forward(string cmd, string[] words)
    {
        bool sendsTarget = ChatCommandCatalog.Commands.GetValueOrDefault(cmd)?.SendsTarget == true;
        Send(new RequestCmd(cmd, sendsTarget ? [.. words, Entity.mainPlayer?.target?.TargetString ?? ""] : words));
    }

    /// <summary>Adds the target monster and the player's direction to commands that edit monsters.</summary>
    static void ForwardDbCommand(string cmd, string[] words)
    {
        string[] all = withTargetMonster(words) ?? [cmd, "", "", .. words.Skip(1)];
        Send(new RequestCmd(cmd, [.. all[..3], Number((int)(Entity.mainPlayer?.direction ?? 0)), .. all[3..]]));
    }

    /// <summary>A line with the numbers of the target monster behind the command; null if no monster is the target.</summary>
    public static string[]? withTargetMonster(string[] words) => Entity.mainPlayer?.target is Monster monster
        ? [words[0], Number(monster.ID), Number(monster.monMapID), .. words.Skip(1)] : null;

    internal static string Number(int value) => value.ToString();

    /// <summary>Why the player may not write to others at all, or null.</summary>
    public static string? MuteReason => Entity.myPlayerData.Info switch
    {
        { Age: < ChatAge } => "Chat is disabled for players under the age of 13.",
        { IsGuest: true } => "Guest Accounts are unable to use Chat features.",
        _ => null,
    };

    static bool MayTalk()
    {
        if (MuteReason is not { } reason) return true;
        Warn(reason);
        return false;
    }

    /// <summary>Sends a text that others will read, the request's first value. If the player may not send it, he is told why.</summary>
    internal static bool SendChat(Request? request)
    {
        if (request?.Params is not [var text, ..] || !MayTalk()) return false;
        string? reason = UIChat.CannedOnly && text.Trim() != phrase ? OnlyPhrases : ChatFilter.BlockedReason(text);
        if (reason != null) Warn(reason);
        else Send(request);
        return reason == null;
    }

    static void HandlePlainTextOrChat(string text) => SendChat(new RequestChat(text, "zone"));

    [ChatCommand("say")]
    static void HandleSay(string[] words)
    {
        if (Rest(words).Trim() is { Length: > 0 } text) HandlePlainTextOrChat(text);
    }

    [ChatCommand("party")]
    static void HandlePartyChat(string[] words)
    {
        if (!MayTalk()) return;
        if (!IsChannelSwitchOnly(words)) SendChat(RequestChat.CreatePartyChat(words));
        else if (!UIChat.FilterAvailable(UIChat.PartyFilter)) Warn("You are not in a party.");
    }

    [ChatCommand("guild")]
    static void HandleGuildChat(string[] words)
    {
        if (!MayTalk()) return;
        if (!IsChannelSwitchOnly(words)) SendChat(RequestChat.CreateGuildChat(words));
        else if (!UIChat.FilterAvailable(UIChat.GuildFilter)) Warn("You are not in a guild.");
    }

    [ChatCommand("whisper")]
    static void HandleWhisper(string[] words) => SendChat(RequestChat.CreateWhisper(words, UIChat.whisperTarget));

    [ChatCommand("r")]
    static void HandleReplyCommand(string[] words)
    {
        if (previousWhisper == "") Warn(NobodyToReplyTo);
        else if (Rest(words).Trim() is { Length: > 0 } text) SendChat(RequestChat.CreateWhisper([text], new() { Name = previousWhisper }));
    }

    static bool IsChannelSwitchOnly(string[] words) => words.Skip(1).All(string.IsNullOrWhiteSpace);

    /// <summary>All words behind the command.</summary>
    static string Rest(string[] words) => string.Join(' ', words.Skip(1));

    /// <summary>The name behind a command, in lower case and without quotes.</summary>
    public static string ExtractTargetName(string[] words)
    {
        string? name = words.ElementAtOrDefault(1) switch
        {
            null or "" => "",
            not ['"', ..] => Rest(words),
            ['"', .. var inner, '"'] => inner,
            _ => RequestChat.getWhisperTarget(words)?.Name,
        };
        return (name ?? "").Trim().ToLowerInvariant();
    }

    /// <summary>Sends a request with the player's name behind the command; nothing without a name.</summary>
    internal static void SendTo(string[] words, Func<string, Request> request)
    {
        if (ExtractTargetName(words) is { Length: > 0 } name) Send(request(name));
    }

    /// <summary>Everybody in the party, heard in the chat, near, among the friends or in the guild, as far as anybody can know them all.
    /// </summary>
    static IEnumerable<string> KnownPlayerNames => Party.MemberNames.Append(previousWhisper).Concat(chatNames)
        .Concat(Entity.playersByName.Keys)
        .Concat(FriendsList.All.Select(static friend => friend.Name ?? ""))
        .Concat(Guild.Mine?.Users.Values.Select(static member => member.userName ?? "") ?? [])
        .Take(PlayerNames.MostKnown);

    /// <summary>Whether it is another player who can get a whisper.</summary>
    public static bool IsKnownPlayerName(string name) =>
        name.Trim() is { Length: > 0 } known && !IsMe(known) && KnownPlayerNames.Contains(known, StringComparer.OrdinalIgnoreCase);

    /// <summary>Whether the player's access level is lower. The refusal, if there is one, is then shown as a line.</summary>
    internal static bool PlayerAccessLessThan(int level, string text)
    {
        if (ChatCommandCatalog.HasAccess(level)) return false;
        if (text != "") ResponseChat.ChatUpdate.Raise(new(text, "Server", "Admin"));
        return true;
    }
}
