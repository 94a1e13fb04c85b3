using Everglow.Entities;

namespace Everglow.Social;

// Chat, parties, guilds and friends.

public sealed class RequestChat : Request
{
    public RequestChat(string text, string channel) : base("message", text, channel) { }
    RequestChat(string text, string channel, string target) : base("message", text, channel, target) { }

    /// <summary>The words from one on, with a space after each.</summary>
    public static string createMessage(IReadOnlyList<string> words, int start) =>
        string.Concat(words.Skip(start).Select(word => word + " "));

    public static RequestChat CreatePartyChat(IReadOnlyList<string> words) => new(createMessage(words, 1), "party");

    /// <summary>Null for a player without a guild, who gets a message.</summary>
    public static RequestChat? CreateGuildChat(IReadOnlyList<string> words)
    {
        if (Entity.myPlayerData.Info?.guild != null) return new(createMessage(words, 1), "guild");
        UIChat.sendMessage("You are not in a guild.", "warning");
        return null;
    }

    /// <summary>Joins the words without the prompt in front of them; null if no text is left.</summary>
    public static RequestChat? CreateWhisper(IReadOnlyList<string> words, whisperTarget? target)
    {
        if (target == null) return null;
        string text = string.Join(" ", words), prompt = UIChat.WhisperPrompt(target.Name);
        if (text == prompt.TrimEnd(' ')) return null;
        if (text.StartsWith(prompt, StringComparison.Ordinal)) text = text[prompt.Length..];
        return string.IsNullOrWhiteSpace(text) ? null : new(text, "whisper", target.Name);
    }

    /// <summary>Reads a name of several words in quotes; null if the quotes are not closed.</summary>
    public static whisperTarget? getWhisperTarget(IReadOnlyList<string> words)
    {
        if (words.Count < 2 || words[1] == "") return null;
        string name = words[1][1..];
        for (int i = 2; i < words.Count; i++)
        {
            if (getLastChar(words[i]) == '"') return new() { Name = $"{name} {words[i][..^1]}", startIndex = i + 1 };
            name += " " + words[i];
        }
        return null;
    }

    public static char getLastChar(string? text) => string.IsNullOrEmpty(text) ? '\0' : text[^1];
}

/// <summary>The player whom a line is whispered to, and the index of the first word after the name.</summary>
public sealed class whisperTarget
{
    public string Name = "";
    public int startIndex = 2;
}

public class RequestParty : Request
{
    public RequestParty(string cmd, string name) : base(cmd, name) { }
    public RequestParty(string cmd, int id) : base(cmd, id) { }
    public RequestParty(string cmd) : base(cmd) { }
}

public sealed class RequestPartyInvite(string name) : RequestParty("pi", name);
public sealed class RequestPartyDecline(int ownerID) : RequestParty("pd", ownerID);
public sealed class RequestPartyLeave() : RequestParty("pl");

/// <summary>A yes to an invitation. The server answers with what has come of it, or says in the chat why not.</summary>
public abstract class RequestJoin<T>(string cmd, object inviter) : Request<Response>(cmd, inviter) where T : Response
{
    public override bool IsAnswer(Response response) => response is T;
    public override bool IsRefusedInChat => true;
    public override string WhenUnanswered() => "The server has not answered. Please ask for another invitation.";
}

public sealed class RequestPartyAccept(int ownerID) : RequestJoin<ResponsePartyData>("pa", ownerID);

public sealed class RequestGuildCreate : Request
{
    public RequestGuildCreate(string name) : base("gc", name) { }

    /// <summary>Takes the name from a typed line; without a name no command is set, and nothing is sent.</summary>
    public RequestGuildCreate(IReadOnlyCollection<string> words)
    {
        if (words.Count > 1) (Cmd, Params) = ("gc", [string.Join(" ", words.Skip(1))]);
    }
}

/// <summary>"gi" invites, "gia" accepts and "gid" declines.</summary>
public sealed class RequestGuildInvite(string name, string cmd) : RequestJoin<ResponseNewGuild>(cmd, name);
public sealed class RequestGuildPromote(int userID) : Request("gp", userID);
public sealed class RequestGuildDemote(int userID) : Request("gd", userID);
public sealed class RequestGuildKick(int userID) : Request("gk", userID);
public sealed class RequestGuildMOTD(string motd) : Request("gmotd", motd);
public sealed class RequestFriendInvite(string name) : Request("requestFriend", name);
public sealed class RequestFriendAccept(string name) : RequestJoin<ResponseFriendAdd>("addFriend", name);
public sealed class RequestFriendDecline(string name) : Request("declineFriend", name);
public sealed class RequestFriendDelete(FriendObject friend) : Request("deleteFriend", friend.ID);

public sealed class RequestInspectPlayer(int id) : Request<Response>(Command, id)
{
    public const string Command = "inspectPlayer";

    public override bool IsRefusedInChat => true;

    /// <summary>A late answer names nobody, and may be about somebody else, on whom the same things are seen.</summary>
    /// <remarks>What the server lists need not be seen on anybody, such as armour below a costume.</remarks>
    public override bool IsAnswer(Response response)
    {
        if (response is not ResponseInspectPlayer answer) return false;
        var worn = answer.items?.FindAll(static item => item.HasAsset()) ?? [];
        return Entity.getPlayer(id) is { } player && (IsSeenOn(player) || !Entity.AllPlayers().Any(IsSeenOn));

        bool IsSeenOn(Player other) => worn.TrueForAll(item => other.equips?.GetValueOrDefault(item.EquipSpot)?.ID == item.ID);
    }
}
