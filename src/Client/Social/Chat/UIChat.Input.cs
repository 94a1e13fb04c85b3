using System.Text;
using System.Text.RegularExpressions;
using Everglow.Engine.Input;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.Social;

// The line that the player writes.
public sealed partial class UIChat
{
    const float normalColorFraction = 0.75f, WidestPrompt = 0.6f, PromptGap = 6, BlankWidth = 0.3f;

    static readonly Color CommandTextColor = Color.Parse("#FFBE00"), inputMidColor = new(1, 235 / 255f, 4 / 255f),
        inputMaxColor = new(1, 0, 0);

    TextLabel promptLabel = null!, paramHint = null!;
    float textAreaLeft;
    string shownPrompt = "", lastText = "", refused = "";
    (bool, string, string) paramHintKey;
    bool isSubmitted, fieldWasEmpty = true, wasEditing;

    /// <summary>Whether the account may only send lines from a list.</summary>
    public static bool CannedOnly => ResponseLogin.MainLogin is { CannedChat: true };

    /// <summary>The command that a line begins with, in lower case; empty for plain text.</summary>
    static string CommandOf(string line) => line.StartsWith('/') ? line.Split(' ', 2)[0].ToLowerInvariant() : "";

    bool IsFocused => UiEvents.Selected == inputText.Object;

    protected override void OnUpdate()
    {
        bool isSent = isSubmitted;
        isSubmitted = false;
        if (GameHold.Has(Held.Chat)) return;
        onTop.Enabled = inputText.IsEditing || menu.Object.IsActive || Entity.mainPlayer is { currentState: Entity.State.Dead };
        DropChannelIfUnavailable();
        if (CannedOnly && !IsFocused) inputText.Interactable = false;
        if (IsFocused) ReadKeys(isSent);
        else if (!IsEnterTaken && !GameInput.DialogIsOpen() && GameInput.Instance is not { IsLedByKeys: true })
        {
            bool isSlash = TakeSlash();
            if (isSlash || !InputManager.ShiftHeld && TakeEnter()) Open(isSlash);
        }
        fieldWasEmpty = inputText.Text == "";
        // The next words replace a refused line, also when the player comes back to it.
        if (inputText.IsEditing && !wasEditing && inputText.Text == refused) (inputText.Anchor, inputText.Caret) = (0, refused.Length);
        wasEditing = inputText.IsEditing;
    }

    /// <summary>Whether Enter is for what is selected. Only a text field needs it after a click, others where keys lead.</summary>
    static bool IsEnterTaken => ComboBox.Opened != null
        || UiEvents.Selected is { } selected && (selected.Get<Control>() is null or TextInput || selected.GetAbove<UIScreenKeys>() != null);

    static bool TakeEnter() => InputManager.KeyPressedThisFrame(Key.Enter) || InputManager.KeyPressedThisFrame(Key.NumpadEnter);

    /// <summary>On many keyboards the slash needs Shift or another key.</summary>
    static bool TakeSlash()
    {
        if (KeyBindings.IsListening) return false;
        var events = Devices.Keyboard.Events;
        for (int i = 0; i < events.Count; i++)
            if (events[i] is { Kind: KeyEventKind.Text, Text: "/" }
                || events[i] is { Kind: KeyEventKind.Down, Sign: '/' } key && Devices.Keyboard[key.Text].Take())
                return true;
        return false;
    }

    /// <summary>The line is sent in the next update; until then nobody else may act on the same Enter.</summary>
    void OnSubmitted(string _)
    {
        isSubmitted = true;
        TakeEnter();
    }

    void ReadKeys(bool isSent)
    {
        if (fieldWasEmpty && prompt != "" && InputManager.KeyPressedThisFrame(Key.Backspace)) SetChatFilter(AreaFilter);
        else if (isSent) Submit();
        else if (!inputText.IsEditing) UiEvents.Selected = null;           // a controller has ended it, and Enter opens it again
        else if (InputManager.KeyPressedThisFrame(Key.UpArrow))
            Recall(UIChatActions.History.Back(UIChatActions.TakesSecret(CommandOf(inputText.Text)) ? "" : prompt + inputText.Text));
        else if (InputManager.KeyPressedThisFrame(Key.DownArrow)) Recall(UIChatActions.History.Forward());
    }

    /// <summary>Sends the line, unless the chosen suggestion completes it first.</summary>
    void Submit()
    {
        if (suggestions?.TryConsumeSuggestionSelection() == true) Write();
        else SendingChat();
    }

    void Recall(string? line)
    {
        if (line == null) return;
        SyncChannelFromText(line);
        suggestions?.Skip();
        inputText.Caret = inputText.Anchor = inputText.Text.Length;
    }

    /// <summary>Opens the line for writing, also while the player sees no other lines.</summary>
    void Open(bool withSlash)
    {
        if (CurrentSize == ChatSize.Hidden) SetSize(ChatSize.Small);
        Entity.mainPlayer?.StopWalking();
        if (withSlash) SetField(inputText.Text + "/");
        else if (CannedOnly)
        {
            OpenCannedChat();
            return;
        }
        Write();
    }

    /// <summary>Gives the text field the focus, with the cursor at the end.</summary>
    /// <param name="isRefused">Whether the next words replace the line.</param>
    void Write(bool isRefused = false)
    {
        if (isRefused) refused = inputText.Text;
        mobileController?.BeginTyping();
        inputText.Interactable = true;
        inputText.Activate();
        (inputText.Anchor, inputText.Caret) = (inputText.Text == refused ? 0 : inputText.Text.Length, inputText.Text.Length);
    }

    /// <summary>Gives the keys back to the game. On a phone the keyboard stays open for the next line.</summary>
    void Leave()
    {
        if (mobileController is { IsWriting: true }) Write();
        else if (IsFocused) UiEvents.Selected = null;
    }

    void OnLineEnded(string _)
    {
        if (!inputText.WasCancelled) return;
        if (suggestions?.TakeCancel() == true)
        {
            Write();
            return;
        }
        if (PickingWhisperTarget) ResetInput();
        mobileController?.EndTyping();
        Leave();
    }

    /// <summary>For accounts that may only send phrases from a list.</summary>
    void OpenCannedChat()
    {
        mobileController?.EndTyping();
        Leave();
        GameWindows.Open<QuickReplyMenu>();
    }

    /// <summary>Sends a phrase on the present channel; what the player is writing stays.</summary>
    public void QuickReplySend(string phrase)
    {
        if (!IsRefused(phrase, "")) UIChatActions.SendPhrase(prompt, phrase, chatCmd);
    }

    void SetField(string text)
    {
        inputText.SetSilently(text);
        lastText = text;
        ShowColor();
    }

    /// <summary>Back to the area channel with an empty line.</summary>
    void ResetInput()
    {
        Lock("");
        announced = null;
        SetField("");
    }

    /// <summary>Whether an account that may only send phrases can type this: a command, a player's name, or less than before.</summary>
    static bool IsCannedInputAllowed(string text, string before) =>
        text.StartsWith('/') || before.StartsWith(text, StringComparison.Ordinal) || PickingWhisperTarget;

    void checkInput(string text)
    {
        if (CannedOnly && !IsCannedInputAllowed(text, lastText))
        {
            SetField(lastText);
            return;
        }
        string word = CommandOf(text);
        // An older line that is changed is a new one.
        UIChatActions.History.Rest();
        // Once refused, it is tried again only when the line is sent.
        bool isNew = text.Length > word.Length && !lastText.StartsWith(text[..(word.Length + 1)], StringComparison.Ordinal);
        lastText = text;
        if (isNew && LockOf(word) is { } channel && SwitchChannel(channel, text[(word.Length + 1)..]))
            inputText.Caret = inputText.Anchor = inputText.Text.Length;
        ShowColor();
    }

    /// <summary>Sends the line, or runs its command.</summary>
    [Bindable]
    public void SendingChat()
    {
        string text = inputText.Text, word = CommandOf(text);
        if (LockOf(word) is { } channel)
        {
            text = text[word.Length..].Trim();
            if (text == "")
            {
                SetField("");
                SwitchChannel(channel, "");
                if (chatCmd == "/w") Write();
                else Leave();
                return;
            }
            // Whoever has whispered since the line was begun is shown first.
            bool isRefused = !SwitchChannel(channel, text);
            if (isRefused || channel == "/r")
            {
                Write(isRefused);
                return;
            }
            word = CommandOf(text);
        }
        if (PickingWhisperTarget && text.Trim() != "")
        {
            var (name, body) = ResolveWhisperName(text);
            if (LockWhisper(name)) SetField(text = body);
            if (PickingWhisperTarget || body == "" && !CannedOnly)
            {
                Write(isRefused: PickingWhisperTarget);
                return;
            }
        }
        if (CannedOnly && word == "" && !PickingWhisperTarget)
        {
            SetField("");
            OpenCannedChat();
            return;
        }
        if (text.Trim() == "")
        {
            if (PickingWhisperTarget) ResetInput();
            if (prompt != "" && !isCut) Write();
            else Leave();
            return;
        }
        if (!UIChatActions.TakesSecret(word)) text = Clean(text);
        if (IsRefused(text, word))
        {
            Write(isRefused: true);
            return;
        }
        Leave();
        SetField("");
        if (word == "") UIChatActions.SendChatMessage(prompt + text, chatCmd);
        else UIChatActions.SendChatMessage(text, word);
    }

    /// <summary>Whether a line cannot be sent; the player is told why, and can change it.</summary>
    bool IsRefused(string text, string word)
    {
        // If there is a new party by now, the player sees that before the line is sent.
        if (word == "" && (isCut || !FilterAvailable(ChatFilterIndex)))
        {
            SwitchChannel(chatCmd, inputText.Text);
            return true;
        }
        string? reason = text.Trim() == "" ? "Nobody here could read that." : word == "" ? ChatFilter.BlockedReason(text) : null;
        if (reason != null) sendMessage(reason, "warning");
        return reason != null;
    }

    [GeneratedRegex(@"\[[^\[]*?\]")] private static partial Regex Bracketed();
    [GeneratedRegex(@"\s+")] private static partial Regex Blanks();

    /// <summary>Removes line breaks, text in brackets, and characters that the font cannot show.</summary>
    static string Clean(string line)
    {
        for (string former = ""; former != line;) (former, line) = (line, Bracketed().Replace(line, ""));
        line = Blanks().Replace(line, " ");
        if (Instance is not { textField.Font: { } font }) return line;
        var kept = new StringBuilder(line.Length);
        foreach (var rune in line.EnumerateRunes())
            if (rune.Value is not (>= 0x1F3FB and <= 0x1F3FF) && (IsEmojiCodePoint(rune.Value) || font.HasAny(rune))) kept.Append(rune);
        if (kept.Length == line.Length) return line;
        Log.Warning("Removed unsupported characters from chat message.");
        return kept.ToString();
    }

    static bool IsEmojiCodePoint(int code) =>
        code is 0xFE0E or 0xFE0F or 0x200D or >= 0x1F000 and <= 0x1FAFF or >= 0x2600 and <= 0x27BF or >= 0x2B00 and <= 0x2BFF;

    /// <summary>Known commands are golden, unknown ones red; every line turns red when it is full.</summary>
    void ShowColor()
    {
        if (inputText.Label is not { } label) return;
        string text = inputText.Text, word = CommandOf(text);
        var color = UIChatActions.GetRGBAColor("zone");
        if (text.Length > word.Length && word != "")
            color = LockOf(word) == null
                && (ChatCommandCatalog.Commands.ContainsKey(word[1..]) || EmoteManager.Instance?.GetEmote(word) != null) ? CommandTextColor
                : UIChatActions.GetRGBAColor("warning");
        float share = (float)text.Length / UIChatActions.maxChatCharacters;
        label.Color = share >= 1 ? inputMaxColor
            : Color.Lerp(color, inputMidColor, MathF.Max(share - normalColorFraction, 0) / (1 - normalColorFraction));
    }

    /// <summary>Shows the channel in front of the text, and the parameters of a command behind it.</summary>
    void MakePrompt()
    {
        var area = inputText.Viewport!;
        textAreaLeft = area.OffsetMin.X;
        promptLabel = CopyOfText("ChannelPrompt", area.Parent!);
        promptLabel.Overflow = Overflow.Ellipsis;
        var place = (UiRect)promptLabel.Transform;
        (place.AnchorMin, place.AnchorMax) = (area.AnchorMin with { X = 0 }, area.AnchorMax with { X = 0 });
        paramHint = CopyOfText("ParamHint", area);
        if (inputText.Placeholder is not { } hint) return;
        paramHint.Color = hint.Color;
        if (CannedOnly) hint.Text = "Click to choose a message...";
    }

    TextLabel CopyOfText(string name, Transform parent)
    {
        var copy = inputText.Label!.Object.Clone(parent).Get<TextLabel>()!;
        (copy.Object.Name, copy.Text) = (name, "");
        return copy;
    }

    void RefreshPromptLabel()
    {
        if (inputText.Placeholder is { } placeholder) placeholder.Object.IsActive = !inputText.IsEditing && prompt == "";
        if (prompt == shownPrompt) return;
        (shownPrompt, promptLabel.Text) = (prompt, prompt);
        promptLabel.Color = UIChatActions.GetRGBAColor(ChannelOfCmd(chatCmd));
        float width = MathF.Min(promptLabel.PreferredWidth, ((UiRect)inputText.Transform).Size.X * WidestPrompt);
        var (place, area) = ((UiRect)promptLabel.Transform, inputText.Viewport!);
        place.OffsetMin = area.OffsetMin with { X = textAreaLeft };
        place.OffsetMax = area.OffsetMax with { X = textAreaLeft + width };
        area.OffsetMin = area.OffsetMin with { X = textAreaLeft + width + (width > 0 ? PromptGap : 0) };
    }

    void RefreshParamHint()
    {
        var wanted = (inputText.IsEditing, inputText.Text, prompt);
        if (wanted != paramHintKey) paramHint.Text = inputText.IsEditing ? UIChatActions.ParamHintFor(inputText.Text) : "";
        paramHintKey = wanted;
        if (paramHint.Text == "") return;
        var label = (UiRect)inputText.Label!.Transform;
        var hint = (UiRect)paramHint.Transform;
        // A blank at the end of a text has no width.
        float written = inputText.Label.PreferredWidth + (inputText.Text.EndsWith(' ') ? inputText.Label.Size * BlankWidth : 0);
        (hint.OffsetMin, hint.OffsetMax) = (label.OffsetMin with { X = label.OffsetMin.X + written }, label.OffsetMax);
    }
}
