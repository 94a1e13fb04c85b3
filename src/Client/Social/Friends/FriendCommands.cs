using Everglow.Entities;
using Everglow.Settings;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Social;

// Chat commands about other players.
public static class FriendCommands
{
    [ChatCommand("fi")]
    static void HandleFriendInvite(string[] words) => UIChatActions.SendTo(words, static name => new RequestFriendInvite(name));

    [ChatCommand("fd")]
    static void HandleFriendDelete(string[] words)
    {
        string name = UIChatActions.ExtractTargetName(words);
        if (name == "") ChatLines.Warn("Usage: /fd <name>");
        else if (FriendsList.getFriend(name) is { } friend) Tellum.Instance?.sendRequest(new RequestFriendDelete(friend));
        else ChatLines.Warn(name + " is not on your friends list.");
    }

    [ChatCommand("testreport", Access = Access.Developer)]
    static void HandleTestReport() => UIReportPlayerPopup.OpenReportPanel(Entity.mainPlayer?.Name ?? "");

    [ChatCommand("summon")]
    static void HandleSummon(string[] words) => UIChatActions.SendTo(words, static name => new RequestSummonInvite(name));

    [ChatCommand("goto")]
    static void HandleGoto(string[] words)
    {
        if (UIChatActions.ExtractTargetName(words) is { Length: > 0 } name) Journey.Choose(new RequestGoToPlayer(name));
    }

    [ChatCommand("report")]
    static void HandleReport(string[] words)
    {
        if (string.Join(' ', words[1..]).Trim() is { Length: > 0 } name) UIReportPlayerPopup.OpenReportPanel(name);
        else ChatLines.Warn("Usage: /report <player name>");
    }

    [ChatCommand("ignore")]
    static void HandleIgnore(string[] words)
    {
        string name = UIChatActions.ExtractTargetName(words);
        if (name == "") ChatLines.Warn("Usage: /ignore <name>");
        else if (UIChatActions.IsMe(name)) ChatLines.Warn("You can not ignore yourself.");
        else if (SettingsManager.IsIgnoring(name)) ChatLines.Warn(name + " is already on your ignore list.");
        else Ignore(name);
    }

    public static void Ignore(string name)
    {
        SettingsManager.Ignore(name);
        ChatLines.Notice("Ignored player: " + name);
    }

    [ChatCommand("unignore")]
    static void HandleUnignore(string[] words)
    {
        string name = UIChatActions.ExtractTargetName(words);
        if (name == "") ChatLines.Warn("Usage: /unignore <name>");
        else if (!SettingsManager.IsIgnoring(name)) ChatLines.Warn(name + " is not on your ignore list.");
        else Unignore(name);
    }

    public static void Unignore(string name)
    {
        SettingsManager.UnIgnore(name);
        ChatLines.Notice("Unignored player: " + name);
    }

    [ChatCommand("ignorelist")]
    static void HandleIgnoreList()
    {
        var names = SettingsManager.ignoreList;
        ChatLines.Notice(names.Count == 0 ? "Your ignore list is empty." : $"Ignored players ({names.Count}): {string.Join(", ", names)}");
    }
}
