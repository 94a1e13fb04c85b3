using System.Numerics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Settings;
using Everglow.Ui;

namespace Everglow.Social;

public enum ChatSize { Small, Medium, Large, Hidden }

/// <summary>The chat: its log, and the line that the player writes.</summary>
public sealed partial class UIChat : Singleton<UIChat>
{
    const float AtBottom = 0.005f;
    /// <summary>The most lines while the player reads older ones, so that these do not vanish.</summary>
    const int MostWhileReading = 3 * ChatLines.maxMessages;

    /// <summary>The whole chat, which windows and films hide.</summary>
    [Required] public SceneObject guts = null!;
    /// <summary>What the size Hidden leaves out. The button of the menu stays, to bring it back.</summary>
    public SceneObject[] lines = [];
    [Required] public ChatMenu menu = null!;
    /// <summary>The template for a line of the log.</summary>
    [Required] public TextLabel textField = null!;
    [Required] public ScrollView scrollRect = null!;
    [Required] public TextInput inputText = null!;
    /// <summary>
    /// Draws the chat above dialogs and windows while the player writes or its menu is open, and
    /// above the dark screen after the player's death.
    /// </summary>
    [Required] public Canvas onTop = null!;
    public Button? sendButton;
    /// <summary>Shown while the player reads older lines and newer ones have come.</summary>
    [Required] public SceneObject newer = null!;
    /// <summary>Position and height of the log in each size.</summary>
    public Vector2 regSettings = new(-5, 191), medSettings = new(130, 445), tallSettings = new(270, 700);
    public ChatSuggestions? suggestions;
    /// <summary>Decides about the size on a phone.</summary>
    public MobileChatController? mobileController;

    readonly Queue<TextLabel> rows = new();
    int shownTotal;
    ChatSize toggleState;

    public ChatSize CurrentSize => mobileController == null ? toggleState : mobileController.State switch
    {
        MobileChatState.Collapsed => ChatSize.Small, MobileChatState.Medium => ChatSize.Medium, MobileChatState.Hidden => ChatSize.Hidden,
        _ => ChatSize.Large,
    };

    public float LinePitch => textField.Size * (textField.Font ?? Font.Default).LineHeight;

    protected override void OnCreated()
    {
        base.OnCreated();
        textField.Object.IsActive = false;
    }

    protected override void OnEnabled()
    {
        Hear(SettingsManager.ChatTimestampsUpdated, RefreshChatLog);
        Hear(Tellum.Disconnected, _ => ResetInput());
        Hear(GameHold.Changed, MakeRoom);
        Hear(ResponseChat.ChatUpdate, line => isToNobody |= line.IsRefusal && partner != null && line.tName == partner.Name);
        Hear(inputText.Changed, checkInput);
        Hear(inputText.Submitted, OnSubmitted);
        Hear(inputText.Ended, OnLineEnded);
        if (sendButton != null) Hear(sendButton.Clicked, Submit);
        inputText.Limit = UIChatActions.maxChatCharacters;
    }

    protected override void OnStart()
    {
        MakePrompt();
        SetSize(CurrentSize);
    }

    /// <summary>Shows a line on a channel without sending it.</summary>
    public static void sendMessage(string text, string channel) => new ResponseChat(text, "", channel).Execute();

    /// <summary>Runs a line as if the player had typed it, but keeps the text that the player is writing.</summary>
    public static void sendCommand(string? commandLine)
    {
        if (string.IsNullOrEmpty(commandLine)) return;
        string word = CommandOf(commandLine), text = commandLine[word.Length..].Trim();
        if (Instance is { } chat && LockOf(word) is { } channel && (text == "" || channel == "/w"))
        {
            var (written, isEditing, lockedTo, lockedPartner) = (chat.inputText.Text, chat.inputText.IsEditing, chat.chatCmd, chat.partner);
            if (chat.SwitchChannel(channel, text) && text != "") chat.SendingChat();
            if (written != "") chat.Lock(lockedTo, lockedPartner);
            chat.SetField(written);
            if (isEditing) chat.Write();
        }
        else UIChatActions.SendChatMessage(UIChatActions.TakesSecret(word) ? commandLine : Clean(commandLine), word, false);
    }

    /// <summary>The same for a map's script, which may use only those of this client's own commands that say so.</summary>
    public static void sendMapCommand(string line)
    {
        if (UIChatActions.IsForArchives(CommandOf(line))) sendCommand(line);
        else Log.Warning($"maps may not say '{CommandOf(line)}'");
    }

    [ChatCommand("cls")]
    public static void ClearChat()
    {
        ChatLines.Clear();
        RefreshChatLog();
    }

    void MakeRoom(Held changed)
    {
        if (!changed.HasFlag(Held.Chat)) return;
        guts.IsActive = !GameHold.Has(Held.Chat);
        if (guts.IsActive) return;
        menu.Close();
        GameWindows.Close<QuickReplyMenu>();
    }

    /// <summary>Folds the chat on phones, to make room for a window.</summary>
    public static void CallMobileChat()
    {
        if (Instance?.mobileController is { State: MobileChatState.Typing or MobileChatState.Expanded } phone)
            phone.SetState(MobileChatState.Collapsed);
    }

    public void SetSize(ChatSize wanted)
    {
        toggleState = wanted;
        foreach (var line in lines) line.IsActive = toggleState != ChatSize.Hidden;
        if (mobileController != null)
        {
            mobileController.SetState(toggleState switch
            {
                ChatSize.Large => MobileChatState.Expanded, ChatSize.Medium => MobileChatState.Medium,
                ChatSize.Hidden => MobileChatState.Hidden, _ => MobileChatState.Collapsed,
            });
            return;
        }
        var look = toggleState switch { ChatSize.Large => tallSettings, ChatSize.Medium => medSettings, _ => regSettings };
        var log = (UiRect)scrollRect.Transform;
        log.Position = log.Position with { Y = look.X };
        log.SetSize(1, look.Y);
        if (scrollRect.Content?.Object.Get<LayoutElement>() is { } least) least.MinHeight = look.Y;
        GetOverHereNOW();
    }

    /// <summary>Scrolls to the end of the log.</summary>
    [Bindable]
    public void GetOverHereNOW()
    {
        newer.IsActive = false;
        scrollRect.Position = new(0, 0);
    }

    /// <summary>Shows each message whole, or only the beginning that fits on one line.</summary>
    internal void ShowWhole(bool whole)
    {
        foreach (var row in rows.Append(textField)) (row.Wrap, row.Overflow) = (whole, whole ? Overflow.Show : Overflow.Ellipsis);
    }

    internal void ChangeTextSize(float size)
    {
        if (textField.Size == size) return;
        textField.Size = size;
        RefreshChatLog();
    }

    /// <summary>Rebuilds all lines.</summary>
    public static void RefreshChatLog()
    {
        if (Instance is not { } chat) return;
        foreach (var row in chat.rows) row.Object.DestroyNow();
        chat.rows.Clear();
        chat.shownTotal = ChatLines.Total - ChatLines.Kept.Count;
    }

    static string LogLine(ChatLine line) => !SettingsManager.ShowChatTimestamps ? line.Text
        : $"<color=#AAAAAA>[{line.Time.ToString("hh:mm tt")}]</color> {line.Text}";

    /// <summary>Only new lines are laid out. If the player has scrolled up, the log stays there.</summary>
    void ShowNewLines()
    {
        int missing = Math.Min(ChatLines.Total - shownTotal, ChatLines.Kept.Count);
        if (missing == 0 || !scrollRect.Object.IsActiveInScene) return;
        shownTotal = ChatLines.Total;
        bool isFollowing = rows.Count == 0 || mobileController is { State: MobileChatState.Collapsed } || scrollRect.Position.Y < AtBottom
            || scrollRect.Content!.Size.Y <= scrollRect.Viewport!.Size.Y;
        var read = isFollowing ? null : (UiRect)rows.Last().Transform;
        float height = HeightOf(read);
        while (isFollowing && rows.Count > ChatLines.maxMessages) rows.Dequeue().Object.DestroyNow();
        foreach (var line in ChatLines.Kept.Skip(ChatLines.Kept.Count - missing))
        {
            var row = rows.Count >= (isFollowing ? ChatLines.maxMessages : MostWhileReading) ? rows.Dequeue()
                : textField.Object.Clone(textField.Transform.Parent).Get<TextLabel>()!;
            row.Text = LogLine(line);
            row.Transform.Index = row.Transform.Parent!.Children.Count - 1;
            rows.Enqueue(row);
        }
        if (isFollowing)
        {
            GetOverHereNOW();
            return;
        }
        Layout.Now(scrollRect.Content!);
        scrollRect.Content!.Place += new Vector2(0, height - HeightOf(read));
        newer.IsActive = true;
    }

    /// <summary>The player whose name is at a point of the log.</summary>
    public string? NameAt(Vector2 screen)
    {
        foreach (var row in rows)
            if (row.LinkAt(screen) is { } name) return name;
        return null;
    }

    /// <summary>Where a line is in the visible part of the log.</summary>
    float HeightOf(UiRect? row) => row == null ? 0 : scrollRect.Viewport!.ToLocal(row.ToWorld(row.Area.Min)).Y;

    protected override void OnLateUpdate()
    {
        ShowNewLines();
        if (newer.IsActive && scrollRect.Position.Y < AtBottom) newer.IsActive = false;
        RefreshPromptLabel();
        RefreshParamHint();
    }
}
