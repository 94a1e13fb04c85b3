namespace Everglow.Social;

/// <summary>The chat commands of guilds.</summary>
static class GuildCommands
{
    [ChatCommand("gc")] static void HandleGuildCreate(string[] words) => UIChatActions.SendChat(new RequestGuildCreate(words));

    [ChatCommand("gi")]
    static void HandleGuildInvite(string[] words) => UIChatActions.SendTo(words, static name => new RequestGuildInvite(name, "gi"));
}
