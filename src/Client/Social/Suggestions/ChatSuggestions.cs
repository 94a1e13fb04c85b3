using Everglow.Engine.Input;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Settings;
using Everglow.Ui;
using Screen = Everglow.Engine.Platform.Screen;

namespace Everglow.Social;

/// <summary>Suggests commands, values and players while the player types. Its keys reach nobody else.</summary>
[RunOrder(-250)]
public sealed class ChatSuggestions : Component
{
    const int MaxSuggestions = 300, FrequentlyUsedCount = 5;
    const string FrequentlyUsedGroup = "Frequently Used", ParamTokenColor = "#808080", CurrentParamColor = "#FFBE00";

    /// <summary>A line of the list: a heading, or something to take.</summary>
    readonly record struct Line(string Title, string Description, string? Value)
    {
        public bool IsHeader => Value == null;
    }

    [Required] public UIChat chat = null!;
    [Required] public SceneObject suggestionPanel = null!;
    /// <summary>Commands have a description, values only one line.</summary>
    [Required] public RowList commands = null!, values = null!;

    List<Line> lines = [];
    /// <summary>The line that the suggestions are for, and whether it is a name.</summary>
    (string? Text, bool IsName) handled;
    ChatCommandSpec? currentParamSpec;
    ParamCursor cursor;
    float tallest, panelChrome = -1;
    int caret;

    TextInput Input => chat.inputText;
    bool IsSuggestionPanelShowing => suggestionPanel.IsActive;
    bool PicksCommand => currentParamSpec == null && !UIChat.PickingWhisperTarget;
    RowList List => PicksCommand || lines is [{ IsHeader: true }] ? commands : values;

    protected override void OnEnabled()
    {
        suggestionPanel.IsActive = false;
        Hear(commands.Pressed, PickSuggestion);
        Hear(values.Pressed, PickSuggestion);
    }

    protected override void OnUpdate()
    {
        if (!Input.IsEditing && UiEvents.Selected != Input.Object || !SettingsManager.ChatCommandAutocomplete)
        {
            // A press on a row takes the focus first.
            if (IsSuggestionPanelShowing && !InputManager.leftHeldDown) CloseSuggestions();
            handled = default;
            return;
        }
        if (handled != (Input.Text, UIChat.PickingWhisperTarget)) UpdateCommandSuggestions();
        if (IsSuggestionPanelShowing) ReadKeys();
        caret = Input.Caret;
    }

    void ReadKeys()
    {
        if (!lines.Exists(static line => !line.IsHeader)) return;
        if (InputManager.KeyPressedThisFrame(Key.Tab)) PickSuggestion(List.Selected >= 0 ? List.Selected : Next(-1, 1));
        else if (InputManager.KeyPressedThisFrame(Key.UpArrow)) Walk(-1);
        else if (InputManager.KeyPressedThisFrame(Key.DownArrow)) Walk(1);
    }

    void Walk(int by)
    {
        HighlightSuggestion(Next(List.Selected < 0 && by < 0 ? lines.Count : List.Selected, by));
        Input.Caret = Input.Anchor = caret;
    }

    /// <summary>The next line that can be taken, around the ends.</summary>
    int Next(int from, int by)
    {
        for (int i = 0; i < lines.Count; i++)
        {
            from = (from + by + lines.Count) % lines.Count;
            if (!lines[from].IsHeader) return from;
        }
        return -1;
    }

    void HighlightSuggestion(int index)
    {
        List.Selected = index;
        if (index >= 0) List.ScrollTo(index == 1 ? 0 : index);
    }

    void UpdateCommandSuggestions()
    {
        string text = Input.Text;
        handled = (text, UIChat.PickingWhisperTarget);
        currentParamSpec = null;
        if (handled.IsName)
        {
            if (!ShowValueList(ValueSuggestions.GetParamValueSuggestions(ParamSource.WhisperTarget, text, MaxSuggestions), text, true))
                Hint(ChatCommandCatalog.Commands["whisper"], 0);
            return;
        }
        int space = text.IndexOf(' ');
        if (!text.StartsWith('/')) CloseSuggestions();
        else if (space < 0) RebuildCommandListPanel(text[1..]);
        else if (!ChatCommandCatalog.Commands.TryGetValue(text[1..space], out var command) || !ChatCommandCatalog.HasAccess(command.Access))
            CloseSuggestions();
        else RebuildParameterPanel(command, UIChatActions.GetParamCursor(text, space, command.Params.Length));
    }

    void RebuildCommandListPanel(string typed)
    {
        var found = CommandSuggestions.GetSuggestions(typed, MaxSuggestions);
        if (found.Count == 0)
        {
            CloseSuggestions();
            return;
        }
        string best = found[0].Command;
        lines = [];
        if (typed == "")
            foreach (string used in ChatCommandCatalog.GetTopUsedCommands(FrequentlyUsedCount))
                if (found.Find(one => one.Command.Equals(used, StringComparison.OrdinalIgnoreCase)) is { Command: not null } again)
                {
                    if (lines.Count == 0) lines.Add(new(FrequentlyUsedGroup, "", null));
                    lines.Add(Describe(again));
                }
        foreach (var group in found.GroupBy(static one => ChatCommandCatalog.CategoryOf(one.Command))
            .OrderBy(static group => ChatCommandCatalog.CategoryRank(group.Key)))
            lines.AddRange(group.Select(Describe).Prepend(new(group.Key, "", null)));
        Open();
        bool isClear = typed != ""
            && (best.StartsWith(typed, StringComparison.OrdinalIgnoreCase) || ChatCommandCatalog.Commands.ContainsKey(typed));
        HighlightSuggestion(isClear ? lines.FindIndex(line => line.Value == best) : Next(-1, 1));
    }

    static Line Describe(Suggestion one)
    {
        if (!ChatCommandCatalog.Commands.TryGetValue(one.Command, out var its)) return new("/" + one.Command, one.Hint, one.Command);
        bool isReply = its.Name == "r" && UIChatActions.previousWhisper != "";
        string description = isReply ? "Whisper " + UIChatActions.ShownName(UIChatActions.previousWhisper) : its.Description;
        return new(BuildCommandTitle(its, -1), description, one.Command);
    }

    /// <summary>The command with its parameters, one of them in gold.</summary>
    public static string BuildCommandTitle(ChatCommandSpec spec,
        int emphasizeParam) => "/" + spec.Name + string.Concat(spec.Params.Select((parameter, i) =>
        i == emphasizeParam ? $" <color={CurrentParamColor}><b>{parameter.Token}</b></color>"
            : $" <color={ParamTokenColor}>{parameter.Token}</color>"));

    void RebuildParameterPanel(ChatCommandSpec command, ParamCursor at)
    {
        (currentParamSpec, cursor) = (command, at);
        if (at.ParamIndex >= 0 && !at.IsPastAllParams && command.Params[at.ParamIndex] is var parameter)
        {
            var found = parameter.Options is { Length: > 0 } options
                ? [new("",
                    [.. options.Where(option => option.StartsWith(at.PartialValue, StringComparison.OrdinalIgnoreCase))
                        .Select(static option => new ValueSuggestion(option))])]
                : ValueSuggestions.GetParamValueSuggestions(parameter.Source, at.PartialValue, MaxSuggestions,
                    at.CompletedValues.FirstOrDefault());
            if (ShowValueList(found, at.PartialValue, parameter.Required)) return;
        }
        Hint(command, !at.IsPastAllParams || command.Params is [.., { Variadic: true }] ? at.ParamIndex : -1);
    }

    bool ShowValueList(List<ValueGroup> groups, string typed, bool isRequired)
    {
        lines = [];
        foreach (var group in groups)
        {
            if (group.Values.Count == 0) continue;
            if (group.Label != "") lines.Add(new(group.Label, "", null));
            lines.AddRange(group.Values.Select(static one =>
                new Line(Util.NeutralizeTags(PlayerNames.Shown(one.Value)), one.Label ?? "", one.Value)));
        }
        if (lines.Count == 0) return false;
        Open();
        int same = lines.FindIndex(line => line.Value?.Equals(typed.Trim(), StringComparison.OrdinalIgnoreCase) == true);
        HighlightSuggestion(same >= 0 ? same : typed.Trim() != "" || isRequired ? Next(-1, 1) : -1);
        return true;
    }

    /// <summary>Explains the parameter that is being typed.</summary>
    void Hint(ChatCommandSpec command, int parameter)
    {
        lines = [new(BuildCommandTitle(command, parameter),
            parameter >= 0 ? command.Params[parameter].Description : command.Description, null)];
        Open();
        HighlightSuggestion(-1);
    }

    void Open()
    {
        suggestionPanel.IsActive = true;
        var (list, other) = (List, List == commands ? values : commands);
        (list.Object.IsActive, other.Object.IsActive) = (true, false);
        list.Show(lines, Fill);
        FitSuggestionPanel(list);
    }

    /// <summary>The panel grows upwards with its list, up to its full height or the upper edge of the screen.</summary>
    void FitSuggestionPanel(RowList list)
    {
        var rect = (UiRect)suggestionPanel.Transform;
        var parent = (UiRect)rect.Parent!;
        parent.ScreenToLocal(Screen.Size, out var corner);
        float room = corner.Y - parent.ToLocal(rect.ToWorld(rect.Area.Min)).Y;
        var view = list.Object.Get<ScrollView>()!;
        if (panelChrome < 0) (tallest, panelChrome) = (rect.Size.Y, rect.Size.Y - view.Viewport!.Size.Y);
        rect.SetSize(1, MathF.Min(MathF.Min(tallest, room), view.Content!.Size.Y + panelChrome));
        list.ScrollTo(0);
    }

    static void Fill(SceneObject row, Line line)
    {
        bool isHeading = line.IsHeader && line.Description == "";
        void Write(string part, string text) => row.FindDeep(part)!.Get<TextLabel>()!.Text = text;
        Write("Heading", isHeading ? line.Title : "");
        Write("Title", isHeading ? "" : line.Title);
        Write("Description", line.Description);
        row.Get<Button>()!.Interactable = !line.IsHeader;
    }

    /// <summary>Suggests nothing for the present line, until it is changed.</summary>
    internal void Skip()
    {
        CloseSuggestions();
        handled = (Input.Text, UIChat.PickingWhisperTarget);
    }

    public void CloseSuggestions() => suggestionPanel.IsActive = false;

    void PickSuggestion(int index)
    {
        if (index < 0 || index >= lines.Count || lines[index].Value is not { } value) return;
        if (UIChat.PickingWhisperTarget) UIChat.CompleteWhisperTarget(value);
        else if (currentParamSpec == null) Write($"/{value} ");
        else
        {
            bool quotes = value.Contains(' ') && currentParamSpec.Params[cursor.ParamIndex].SupportsQuoting;
            Write(Input.Text[..Math.Min(cursor.TokenStartAbsolute, Input.Text.Length)] + (quotes ? $"\"{value}\" " : value + " "));
        }
        CloseSuggestions();
    }

    void Write(string text)
    {
        Input.Text = text;
        Input.Activate();
        Input.Caret = Input.Anchor = text.Length;
    }

    /// <summary>Whether Escape closes the suggestions instead of the line.</summary>
    internal bool TakeCancel()
    {
        if (!IsSuggestionPanelShowing) return false;
        CloseSuggestions();
        return true;
    }

    /// <summary>Whether Enter completes the line instead of sending it.</summary>
    internal bool TryConsumeSuggestionSelection()
    {
        if (!IsSuggestionPanelShowing) return false;
        int index = List.Selected;
        string? value = index < 0 ? null : lines[index].Value;
        if (PicksCommand)
        {
            if (value == null) return false;
            var its = ChatCommandCatalog.Commands.GetValueOrDefault(value);
            if (its?.HasRequiredParams != true && IsAlreadyTyped(value)) return false;
            PickSuggestion(index);
            return its is not { HasRequiredParams: false, SubmitOnSelect: true };
        }
        bool needsMore = HasRequiredParamAfter(currentParamSpec, cursor.ParamIndex);
        if (value != null && (needsMore || !IsAlreadyTyped(value)))
        {
            PickSuggestion(index);
            return currentParamSpec == null || needsMore || !currentParamSpec.SubmitOnSelect;
        }
        if (currentParamSpec == null || FirstUnfilledRequiredParam(currentParamSpec) is not (>= 0 and var missing)) return false;
        WarnMissingParam(currentParamSpec, missing);
        return true;
    }

    bool IsAlreadyTyped(string value)
    {
        int start = PicksCommand ? 1 : UIChat.PickingWhisperTarget ? 0 : Math.Min(cursor.TokenStartAbsolute, Input.Text.Length);
        string typed = Input.Text[start..];
        if (!PicksCommand) typed = UIChatActions.StripQuotes(typed).Trim();
        // An alias stands for its command.
        else if (ChatCommandCatalog.Commands.TryGetValue(typed, out var its)) typed = its.Name;
        return typed.Equals(value, StringComparison.OrdinalIgnoreCase);
    }

    static bool HasRequiredParamAfter(ChatCommandSpec? spec, int index) =>
        spec != null && Array.Exists(spec.Params[(index + 1)..], static parameter => parameter.Required);

    /// <summary>The index of the first parameter that is still missing, or -1.</summary>
    int FirstUnfilledRequiredParam(ChatCommandSpec spec)
    {
        var values = UIChatActions.TokenizeParamValues(Input.Text[(Input.Text.IndexOf(' ') + 1)..], spec.Params.Length);
        for (int i = 0; i < spec.Params.Length; i++)
            if (spec.Params[i].Required && string.IsNullOrWhiteSpace(values.ElementAtOrDefault(i))) return i;
        return -1;
    }

    static void WarnMissingParam(ChatCommandSpec spec, int index)
    {
        string usage = string.Join(" ", [$"/{spec.Name}", .. spec.Params.Select(static parameter => parameter.Token)]);
        UIChat.sendMessage($"Missing {spec.Params[index].Name}.  Usage: {usage}".Trim(), "warning");
    }
}
