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
    /// <summary>Whether the party or guild has ended that the present line is written for.</summary>
    bool isCut;
    /// <summary>Whether nobody has the name of the whispers' partner.</summary>
    bool isToNobody;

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
        (chatCmd, partner, isCut, isToNobody) = (channel, to, false, false);
        prompt = channel switch
        {
            "/p" => "Party: ",
            "/g" => "Guild: ",
            "/w" => to == null ? "Whisper: " : WhisperPrompt(to.Name),
            _ => "",
        };
    }

    /// <summary>The short form of a command that selects a channel, or null.</summary>
    static string? LockOf(string word) => word switch
    {
        "/p" or "/party" => "/p",
        "/g" or "/guild" => "/g",
        "/w" or "/whisper" => "/w",
        "/r" => "/r",
        "/s" or "/say" => "",
        _ => null,
    };

    static string ChannelOfCmd(string cmd) => cmd switch { "/p" => "party", "/g" => "guild", "/w" => "whisper", _ => "zone" };

    /// <summary>The colour of the area, the party or the guild.</summary>
    public static Color FilterColor(int index) => UIChatActions.GetRGBAColor(ChannelOfCmd(FilterCmds[index]));

    /// <summary>Changes the channel of a line.</summary>
    /// <remarks>If the player may not write there, the line stays as it is, so that nobody else gets it.</remarks>
    /// <param name="text">The line without the command.</param>
    bool SwitchChannel(string channel, string text)
    {
        if (channel == "/r")
        {
            if (UIChatActions.previousWhisper == "") WarnChannelOnce(UIChatActions.NobodyToReplyTo);
            else if (LockWhisper(UIChatActions.previousWhisper))
            {
                SetField(text);
                return true;
            }
            return false;
        }
        int index = Array.IndexOf(FilterCmds, channel);
        if (index > AreaFilter && !FilterAvailable(index))
        {
            WarnChannelOnce(index == GuildFilter ? "You are not in a guild." : "You are not in a party.");
            return false;
        }
        Lock(channel);
        SetField(text);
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

    void WarnChannelOnce(string text)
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
        string told = index == AreaFilter
            ? "You have entered Area chat. Use /p (party), /g (guild) or /w (whisper) to alternate between chats."
            : EntryText(index);
        sendMessage(told, "server");
    }

    void DropChannelIfUnavailable()
    {
        // Whoever is writing already still whispers.
        if (isToNobody && !inputText.IsEditing && inputText.Text == "") SetChatFilter(AreaFilter);
        int index = ChatFilterIndex;
        if (!isCut && FilterAvailable(index)) return;
        if (announced == FilterLabels[index]) sendMessage($"You left {announced} Chat.", "server");
        announced = null;
        // What the player has written was not meant for everybody.
        isCut = inputText.Text != "";
        if (!isCut) Lock("");
    }

    /// <summary>Whispers all following lines to one player.</summary>
    bool LockWhisper(string name)
    {
        string? refusal = UIChatActions.IsMe(name.Trim()) ? "You can't whisper yourself." : UIChatActions.MuteReason;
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
        if (name == "" || Instance is not { } chat) return;
        string draft = chat.inputText.Text, written = chat.prompt + draft;
        bool isName = PickingWhisperTarget;
        if (!chat.LockWhisper(name)) return;
        if (draft != "" && written != chat.prompt + draft)
        {
            // It was written for others; the Up key brings it back with its channel.
            if (!isName && !UIChatActions.TakesSecret(CommandOf(draft))) UIChatActions.History.Add(written);
            chat.SetField("");
        }
        if (CannedOnly) chat.OpenCannedChat();
        else chat.Write();
    }

    /// <summary>Splits a line into a player's name and the text behind it.</summary>
    /// <remarks>A name may consist of several words, in quotes or if the player is known.</remarks>
    static (string Name, string Body) ResolveWhisperName(string text)
    {
        text = text.Trim();
        int quote = text.StartsWith('"') ? text.IndexOf('"', 1) : -1;
        if (quote > 1) return (text[1..quote].Trim(), text[(quote + 1)..].Trim());
        string[] words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        for (int length = words.Length; length > 1; length--)
            if (string.Join(' ', words.Take(length)) is var name && UIChatActions.IsKnownPlayerName(name))
                return (name, string.Join(' ', words.Skip(length)));
        return (words[0], string.Join(' ', words.Skip(1)));
    }

    /// <summary>Selects the channel of an older line, and shows its text without the command.</summary>
    void SyncChannelFromText(string line)
    {
        var found = PromptOf().Match(line);
        if (found.Groups[1].Success) Lock("/w", new() { Name = found.Groups[1].Value });
        else Lock(found.Value switch { "Party: " => "/p", "Guild: " => "/g", "Whisper: " => "/w", _ => "" });
        SetField(line[found.Length..]);
    }

    [GeneratedRegex("^(?:Party: |Guild: |Whisper: |To ([^:]+): )")] private static partial Regex PromptOf();
}
