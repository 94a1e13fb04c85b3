namespace Everglow.Social;

/// <summary>The player's guild.</summary>
public sealed class Guild
{
    public int ID;
    public string? Name;
    public int maxMembers;
    public DateTime dateUpdated;
    public string? MOTD;
    public Dictionary<int, GuildPlayer> Users = [];

    [ChatCommand("gc")] static void HandleGuildCreate(string[] words) => Tellum.Instance?.sendRequest(new RequestGuildCreate(words));

    [ChatCommand("gi")]
    static void HandleGuildInvite(string[] words) => UIChatActions.SendTo(words, static name => new RequestGuildInvite(name, "gi"));
}
