/*
 * Builds the messages that chat, emotes, parties, guilds and friend lists send to the server. Each
 * class sets a command word and its arguments in a fixed order; sending is left to the caller.
 */
namespace Everglow.Core.Comm.Messages;

// Chat, parties, guilds and friends.

public sealed class RequestChat : Request
{
    public RequestChat(string text, string channel) : base("message", text, channel) { }
    /// <summary>
    /// Private, so that a target comes only with the channel "whisper", through CreateWhisper.
    /// </summary>
    RequestChat(string text, string channel, string target) : base("message", text, channel, target) { }

    public static RequestChat CreateWhisper(string text, string target) => new(text, "whisper", target);
    public static RequestChat CreatePartyChat(string text) => new(text, "party");
    public static RequestChat CreateGuildChat(string text) => new(text, "guild");
}

/// <summary>A typed command that the server carries out: its name, then the words of the line from the second on.</summary>
public sealed class RequestCmd : Request
{
    public RequestCmd(string name, IEnumerable<string> words)
    {
        (Cmd, Params) = ("cmd", [name]);
        // The first word is skipped because name takes its place: name "item" with the words
        // "/item", "5", "2" gives Params item, 5, 2.
        Params.AddRange(words.Skip(1));
    }
}

public sealed class RequestEmote(string name) : Request("emotea", name);

/// <summary>
/// Open to derivation: the classes below fix the command, while a caller may also pass one of its
/// own.
/// </summary>
public class RequestParty : Request
{
    public RequestParty(string cmd, string name) : base(cmd, name) { }
    public RequestParty(string cmd, int id) : base(cmd, id) { }
    public RequestParty(string cmd) : base(cmd) { }
}

public sealed class RequestPartyInvite(string name) : RequestParty("pi", name);
public sealed class RequestPartyAccept(int ownerID) : RequestParty("pa", ownerID);
public sealed class RequestPartyDecline(int ownerID) : RequestParty("pd", ownerID);
public sealed class RequestPartyLeave() : RequestParty("pl");

public sealed class RequestGuildCreate : Request
{
    public RequestGuildCreate(string name) : base("gc", name) { }
    /// <summary>
    /// Joins the words after the first with single spaces: "/gc", "Red", "Moon" gives the name "Red
    /// Moon". A single word gives an empty name.
    /// </summary>
    public RequestGuildCreate(IEnumerable<string> words) : this(string.Join(" ", words.Skip(1))) { }
}

/// <summary>"gi" invites, "gia" accepts and "gid" declines.</summary>
public sealed class RequestGuildInvite(string cmd, string name) : Request(cmd, name);
public sealed class RequestGuildPromote(int userID) : Request("gp", userID);
public sealed class RequestGuildDemote(int userID) : Request("gd", userID);
public sealed class RequestGuildKick(int userID) : Request("gk", userID);
public sealed class RequestGuildMOTD(string motd) : Request("gmotd", motd);
/// <summary>
/// The same command word comes back in ResponseFriendRequest. Invite, accept and decline go by
/// name, delete by ID.
/// </summary>
public sealed class RequestFriendInvite(string name) : Request("requestFriend", name);
public sealed class RequestFriendAccept(string name) : Request("addFriend", name);
public sealed class RequestFriendDecline(string name) : Request("declineFriend", name);
public sealed class RequestFriendDelete(int id) : Request("deleteFriend", id);
public sealed class RequestInspectPlayer(int id) : Request("inspectPlayer", id);
