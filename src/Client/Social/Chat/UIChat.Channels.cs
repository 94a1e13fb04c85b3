using System.Text.RegularExpressions;
using Everglow.Entities;

namespace Everglow.Social;

// The channel of the line that the player writes.
public sealed partial class UIChat
{
    public const int AreaFilter = 0, PartyFilter = 1, GuildFilter = 2;
    const float WarningPause = 3;

    static readonly string[] FilterCmds = ["", "/p", "/g"], FilterLabels = ["Area", "Party", "Guild"];

    string chatCmd = "", prompt = "", lastChannelWarning = "";
    whisperTarget? partner;
    /// <summary>The last channel that the player was told about.</summary>
    string? announced;
    float lastChannelWarningTime;

    /// <summary>The player who gets the whispers.</summary>
    public static whisperTarget? whisperTarget => Instance?.partner;
    /// <summary>Whether the player is typing the name of a player to whisper to.</summary>
    public static bool PickingWhisperTarget => Instance is { chatCmd: "/w", partner: null };

    /// <summary>The index of the selected channel; whispers do not count.</summary>
    public int ChatFilterIndex => Math.Max(Array.IndexOf(FilterCmds, chatCmd), AreaFilter);

    public static bool FilterAvailable(int index) => index switch
    {
        AreaFilter => true,
        PartyFilter => Party.InParty,
        GuildFilter => Entity.myPlayerData.Info?.guild != null,
        _ => false,
    };

    /// <summary>The prefix of a line that is whispered to a player.</summary>
    public static string WhisperPrompt(string name) => $"To {UIChatActions.DisplayName(name)}: ";

    /// <summary>Selects the channel for the following lines.</summary>
    void Lock(string channel, whisperTarget? to = null)
    {
        (chatCmd, partner) = (channel, to);
        prompt = channel switch
        {
            "/p" => "Party: ",
            "/g" => "Guild: ",
            "/w" => to == null ? "Whisper: " : WhisperPrompt(to.Name),
            _ => "",
        };
    }

    /// <summary>The channel of a command, or null.</summary>
    static string? ChannelOf(string word) => word switch
    {
        "/p" or "/party" => "/p",
        "/g" or "/guild" => "/g",
        "/w" or "/whisper" => "/w",
        "/r" => "/r",
        "/s" or "/say" => "",
        _ => null,
    };

    /// <summary>Changes the channel, and keeps the text that the player has written so far.</summary>
    /// <returns>Whether the player may write there.</returns>
    bool SwitchChannel(string channel, string text)
    {
        SetField(text);
        if (channel == "/r")
        {
            if (UIChatActions.previousWhisper != "") return LockWhisper(UIChatActions.previousWhisper);
            sendMessage(UIChatActions.NobodyToReplyTo, "warning");
            return false;
        }
        int index = Array.IndexOf(FilterCmds, channel);
        if (index > AreaFilter && !FilterAvailable(index))
        {
            WarnOnce(index == GuildFilter ? "You are not in a guild." : "You are not in a party.");
            return false;
        }
        Lock(channel);
        if (index > AreaFilter) Announce(FilterLabels[index], EntryText(index));
        else announced = null;
        return true;
    }

    static string EntryText(int index) => $"You have entered {FilterLabels[index]} Chat. Type /s or /say to leave.";

    void Announce(string channel, string text)
    {
        if (!channel.Equals(announced, StringComparison.OrdinalIgnoreCase)) sendMessage(text, "server");
        announced = channel;
    }

    void WarnOnce(string text)
    {
        if (text == lastChannelWarning && Clock.Unscaled - lastChannelWarningTime < WarningPause) return;
        (lastChannelWarning, lastChannelWarningTime) = (text, Clock.Unscaled);
        sendMessage(text, "warning");
    }

    /// <summary>Selects the area, the party or the guild, and tells the player.</summary>
    public void SetChatFilter(int index)
    {
        if (index < 0 || !FilterAvailable(index)) return;
        Lock(FilterCmds[index]);
        announced = index == AreaFilter ? null : FilterLabels[index];
        sendMessage(index == AreaFilter ? "You have entered Area chat. Use /p (party), /g (guild) or /w (whisper) to alternate between chats." : EntryText(index), "server");
    }

    void DropChannelIfUnavailable()
    {
        int index = ChatFilterIndex;
        if (FilterAvailable(index)) return;
        if (announced == FilterLabels[index]) sendMessage($"You left {announced} Chat.", "server");
        Lock("");
        announced = null;
    }

    /// <summary>Whispers all following lines to one player.</summary>
    bool LockWhisper(string name)
    {
        var info = Entity.myPlayerData.Info;
        string? refusal = UIChatActions.IsMe(name.Trim()) ? "You can't whisper yourself."
            : info is { Age: < UIChatActions.ChatAge } ? UIChatActions.TooYoung
            : info is { IsGuest: true } ? "Guest Accounts are unable to use Chat features." : null;
        if (refusal != null)
        {
            sendMessage(refusal, "warning");
            return false;
        }
        Lock("/w", new() { Name = name });
        Announce("To " + name, $"You are now whispering {UIChatActions.DisplayName(name)}. Type /s or /say to leave.");
        return true;
    }

    /// <summary>Starts a whisper to a player.</summary>
    public static void CompleteWhisperTarget(string name)
    {
        if (name != "" && Instance is { } chat && chat.LockWhisper(name)) chat.Write();
    }

    /// <summary>Splits a line into a player's name and the text behind it. A name may consist of several words, in quotes or known from players nearby.</summary>
    static (string Name, string Body) ResolveWhisperName(string text)
    {
        text = text.Trim();
        int quote = text.StartsWith('"') ? text.IndexOf('"', 1) : -1;
        if (quote > 1) return (text[1..quote].Trim(), text[(quote + 1)..].Trim());
        string[] words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        for (int length = words.Length - 1; length > 0; length--)
            if (string.Join(' ', words.Take(length)) is var name && UIChatActions.IsKnownPlayerName(name)) return (name, string.Join(' ', words.Skip(length)));
        return (text, "");
    }

    /// <summary>Selects the channel of an older line, and shows its text without the command.</summary>
    void SyncChannelFromText(string line)
    {
        var found = PromptOf().Match(line);
        if (found.Groups[1].Success) Lock("/w", new() { Name = found.Groups[1].Value });
        else Lock(found.Value switch { "Party: " => "/p", "Guild: " => "/g", _ => "" });
        SetField(line[found.Length..]);
    }

    [GeneratedRegex("^(?:Party: |Guild: |To ([^:]+): )")] private static partial Regex PromptOf();
}
