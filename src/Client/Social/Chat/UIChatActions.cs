using Everglow.Audio;
using Everglow.Entities;
using Everglow.Settings;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Social;

/// <summary>Turns received messages into lines of the chat, and typed lines into requests.</summary>
public sealed partial class UIChatActions : Component
{
    /// <summary>The longest line, and the longest text of a speech bubble.</summary>
    public const int maxChatCharacters = 164;
    /// <summary>How many players who have written something are known by their names.</summary>
    const int MostHeard = 1000;

    [PerVisit] static readonly HashSet<string> warnedNotStaff = new(StringComparer.OrdinalIgnoreCase);
    [PerVisit] static readonly HashSet<string> chatNames = new(StringComparer.OrdinalIgnoreCase);

    bool hasGreeted;

    /// <summary>The player of the last whisper, sent or received; empty for none.</summary>
    [field: PerVisit] public static string previousWhisper { get; private set; } = "";

    protected override void OnEnabled()
    {
        Hear(ResponseChat.ChatUpdate, UpdateText);
        if (!hasGreeted) Greet();
    }

    void Greet()
    {
        hasGreeted = true;
        if (ResponseLogin.MainLogin?.MOTD is { Length: > 0 } words) ResponseChat.ChatUpdate.Raise(new(words, "[Moderator]", "Admin"));
        UIChat.sendMessage("The current server time is: " + ServerTime.Now.ToString(ResponseLogin.ServerTimeFormat), "server");
    }

    /// <summary>Shows a line, unless the player has hidden its kind.</summary>
    void UpdateText(ResponseChat chat)
    {
        try { Show(chat); }
        catch (Exception error) { Log.Error("ChatUpdate Error: Invalid Chat Data: " + error); }
    }

    void Show(ResponseChat chat)
    {
        bool isPlayers = IsPlayerChannel(chat.channel);
        if (isPlayers && SettingsManager.IsIgnoring(chat.Name)) return;
        string? text = isPlayers ? TakeFromPlayer(chat) : TextOfGame(chat);
        if (text is null or " ") return;
        text = Util.NeutralizeTags(text);
        if ("zone".Equals(chat.channel, StringComparison.OrdinalIgnoreCase)) SpawnBubble(chat.Name ?? "", text);
        if (!"whisper".Equals(chat.channel, StringComparison.OrdinalIgnoreCase)) ChatLines.Add(FormatLine(chat.channel, chat.Name, text));
        else if (IsMe(chat.tName)) ShowWhisper(chat, text);
        else
        {
            previousWhisper = chat.tName ?? "";
            ChatLines.Add(FormatWhisper("To", chat.tName, text));
        }
    }

    /// <summary>The cleaned text of a line of the game, in which names are shown as everywhere else.</summary>
    internal static string TextOfGame(ResponseChat chat)
    {
        string text = chat.msg ?? "";
        foreach (string? words in chat.filled ?? [])
            if (ChatFilter.BlockedReason(words) != null) text = text.Replace(words!, PlayerNames.Shown(words), StringComparison.Ordinal);
        return Mask(CapitalizeKnownNames(DecodeAndClean(text, true)));
    }

    /// <summary>The cleaned text of another player's line; null if it must not be shown.</summary>
    static string? TakeFromPlayer(ResponseChat chat)
    {
        if (chatNames.Count >= MostHeard) chatNames.Clear();
        foreach (string? name in (string?[])[chat.Name, chat.tName])
            if (!string.IsNullOrEmpty(name)) chatNames.Add(name);
        string text = DecodeAndClean(chat.msg, false);
        if (chat.isStaff || IsMe(chat.Name)) return Mask(text);
        return Censor(text, false) is { } shown ? SpreadWords.Censor(chat.Name ?? "", shown) : null;
    }

    static string Mask(string text) =>
        new ChatFilter().profanityCheck(text, true).maskedMessage is { } masked && !string.IsNullOrWhiteSpace(masked) ? masked : text;

    /// <summary>What another player has written, with its rude words masked; null if it must not be shown.</summary>
    public static string? Censor(string? text, bool preserveNewlines)
    {
        string plain = WithoutInvisible(text ?? "", preserveNewlines);
        // A line that is masked loses its placeholders too, which may have torn an address apart.
        string clean = ChatFilter.cleanStr(plain, ChatFilter.DIR_INBOUND);
        return ChatFilter.BlockedReason(plain) == null && (clean == plain || ChatFilter.BlockedReason(clean) == null) ? Mask(plain) : null;
    }

    static void ShowWhisper(ResponseChat chat, string text)
    {
        previousWhisper = chat.Name ?? "";
        AudioManager.Play("SFX_Chat_Whisper");
        ChatLines.Add(FormatWhisper("From", chat.Name, text));
        if (warnedNotStaff.Count >= MostHeard) warnedNotStaff.Clear();
        if (!chat.isStaff && ChatFilter.IsAccountBait(text) && warnedNotStaff.Add(previousWhisper))
            UIChat.sendMessage(DisplayName(previousWhisper) + " is NOT a moderator. Do not give account information to other players.",
                "warning");
    }

    /// <summary>Shows a speech bubble over a player.</summary>
    public static void SpawnBubble(string name, string message)
    {
        if (message == "" || Game.IsTalking || GameHold.Has(Held.Hud)) return;
        if (Entity.getPlayer(name) is not { } player || player.popup.OrNull() is not { } place) return;
        // Not in the safe area of the windows, where it would close with them.
        if (Landmarks.HudArea is not { } area || Library.Load<Template>("UI/UIChatBubble") is not { } template) return;
        var bubble = template.Instantiate(area.Transform);
        // Above name tags and older bubbles, but below everything else.
        int index = (NameLabelManager.Instance?.Transform.Index ?? -1) + 1;
        while (area.Transform.Children[index].Object.Get<UIBubbleTrack>() is { } other && other.Object != bubble) index++;
        bubble.Transform.Index = index;
        if (bubble.Get<UIBubbleTrack>() is { } track) track.Say(player, place, Shorten(message, maxChatCharacters));
        else bubble.Destroy();
    }
}
