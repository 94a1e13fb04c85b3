using Everglow.Engine.Input;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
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
    [Required] public SceneObject panel = null!;
    /// <summary>Commands have a description, values only one line.</summary>
    [Required] public RowList commands = null!, values = null!;

    List<Line> lines = [];
    /// <summary>The line that the suggestions are for, and whether it is a name.</summary>
    (string? Text, bool IsName) handled;
    ChatCommandSpec? spec;
    ParamCursor cursor;
    float tallest, chrome = -1;
    int caret;

    TextInput Input => chat.inputText;
    bool IsShown => panel.IsActive;
    bool PicksCommand => spec == null && !UIChat.PickingWhisperTarget;
    RowList List => PicksCommand || lines is [{ IsHeader: true }] ? commands : values;

    protected override void OnEnabled()
    {
        panel.IsActive = false;
        Hear(commands.Pressed, Take);
        Hear(values.Pressed, Take);
    }

    protected override void OnUpdate()
    {
        if (!Input.IsEditing && UiEvents.Selected != Input.Object || !SettingsManager.ChatCommandAutocomplete)
        {
            // A press on a row takes the focus first.
            if (IsShown && !InputManager.leftHeldDown) Close();
            handled = default;
            return;
        }
        if (handled != (Input.Text, UIChat.PickingWhisperTarget)) Find();
        if (IsShown) ReadKeys();
        caret = Input.Caret;
    }

    void ReadKeys()
    {
        if (!lines.Exists(static line => !line.IsHeader)) return;
        if (InputManager.KeyPressedThisFrame(Key.Tab)) Take(List.Selected >= 0 ? List.Selected : Next(-1, 1));
        else if (InputManager.KeyPressedThisFrame(Key.UpArrow)) Walk(-1);
        else if (InputManager.KeyPressedThisFrame(Key.DownArrow)) Walk(1);
    }

    void Walk(int by)
    {
        Select(Next(List.Selected < 0 && by < 0 ? lines.Count : List.Selected, by));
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

    void Select(int index)
    {
        List.Selected = index;
        if (index >= 0) List.ScrollTo(index == 1 ? 0 : index);
    }

    void Find()
    {
        string text = Input.Text;
        handled = (text, UIChat.PickingWhisperTarget);
        spec = null;
        if (handled.IsName)
        {
            if (!ShowValues(ValueSuggestions.GetParamValueSuggestions(ParamSource.WhisperTarget, text, MaxSuggestions), text, true))
                Hint(ChatCommandCatalog.Commands["whisper"], 0);
            return;
        }
        int space = text.IndexOf(' ');
        if (!text.StartsWith('/')) Close();
        else if (space < 0) FindCommands(text[1..]);
        else if (!ChatCommandCatalog.Commands.TryGetValue(text[1..space], out var command) || !ChatCommandCatalog.HasAccess(command.Access))
            Close();
        else FindValues(command, ParamCursor.Of(text, space, command.Params.Length));
    }

    void FindCommands(string typed)
    {
        var found = CommandSuggestions.GetSuggestions(typed, MaxSuggestions);
        if (found.Count == 0)
        {
            Close();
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
        Select(isClear ? lines.FindIndex(line => line.Value == best) : Next(-1, 1));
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

    void FindValues(ChatCommandSpec command, ParamCursor at)
    {
        (spec, cursor) = (command, at);
        if (at.ParamIndex >= 0 && !at.IsPastAllParams && command.Params[at.ParamIndex] is var parameter)
        {
            var found = parameter.Options is { Length: > 0 } options
                ? [new("",
                    [.. options.Where(option => option.StartsWith(at.PartialValue, StringComparison.OrdinalIgnoreCase))
                        .Select(static option => new ValueSuggestion(option))])]
                : ValueSuggestions.GetParamValueSuggestions(parameter.Source, at.PartialValue, MaxSuggestions,
                    at.CompletedValues.FirstOrDefault());
            if (ShowValues(found, at.PartialValue, parameter.Required)) return;
        }
        Hint(command, !at.IsPastAllParams || command.Params is [.., { Variadic: true }] ? at.ParamIndex : -1);
    }

    bool ShowValues(List<ValueGroup> groups, string typed, bool isRequired)
    {
        lines = [];
        foreach (var group in groups)
        {
            if (group.Values.Count == 0) continue;
            if (group.Label != "") lines.Add(new(group.Label, "", null));
            lines.AddRange(group.Values.Select(static one => new Line(Util.NeutralizeTags(one.Value), one.Label ?? "", one.Value)));
        }
        if (lines.Count == 0) return false;
        Open();
        int same = lines.FindIndex(line => line.Value?.Equals(typed.Trim(), StringComparison.OrdinalIgnoreCase) == true);
        Select(same >= 0 ? same : typed.Trim() != "" || isRequired ? Next(-1, 1) : -1);
        return true;
    }

    /// <summary>Explains the parameter that is being typed.</summary>
    void Hint(ChatCommandSpec command, int parameter)
    {
        lines = [new(BuildCommandTitle(command, parameter),
            parameter >= 0 ? command.Params[parameter].Description : command.Description, null)];
        Open();
        Select(-1);
    }

    void Open()
    {
        panel.IsActive = true;
        var (list, other) = (List, List == commands ? values : commands);
        (list.Object.IsActive, other.Object.IsActive) = (true, false);
        list.Show(lines, Fill);
        Fit(list);
    }

    /// <summary>The panel grows upwards with its list, up to its full height or the upper edge of the screen.</summary>
    void Fit(RowList list)
    {
        var rect = (UiRect)panel.Transform;
        var parent = (UiRect)rect.Parent!;
        parent.ScreenToLocal(Screen.Size, out var corner);
        float room = corner.Y - parent.ToLocal(rect.ToWorld(rect.Area.Min)).Y;
        var view = list.Object.Get<ScrollView>()!;
        if (chrome < 0) (tallest, chrome) = (rect.Size.Y, rect.Size.Y - view.Viewport!.Size.Y);
        rect.SetSize(1, MathF.Min(MathF.Min(tallest, room), view.Content!.Size.Y + chrome));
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

    public void Close() => panel.IsActive = false;

    void Take(int index)
    {
        if (index < 0 || index >= lines.Count || lines[index].Value is not { } value) return;
        if (UIChat.PickingWhisperTarget) UIChat.CompleteWhisperTarget(value);
        else if (spec == null) Write($"/{value} ");
        else
        {
            bool quotes = value.Contains(' ') && spec.Params[cursor.ParamIndex].SupportsQuoting;
            Write(Input.Text[..Math.Min(cursor.Start, Input.Text.Length)] + (quotes ? $"\"{value}\" " : value + " "));
        }
        Close();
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
        if (!IsShown) return false;
        Close();
        return true;
    }

    /// <summary>Whether Enter completes the line instead of sending it.</summary>
    internal bool TakeSubmit()
    {
        if (!IsShown) return false;
        int index = List.Selected;
        if (PicksCommand)
        {
            if (index < 0 || lines[index].Value is not { } command) return false;
            var its = ChatCommandCatalog.Commands.GetValueOrDefault(command);
            string word = Input.Text[1..];
            bool isTyped = word.Equals(command, StringComparison.OrdinalIgnoreCase)
                || its != null && ChatCommandCatalog.Commands.GetValueOrDefault(word) == its;
            if (isTyped && its?.HasRequiredParams != true) return false;
            Take(index);
            return its is not { HasRequiredParams: false, SubmitOnSelect: true };
        }
        bool needsMore = spec != null && Array.Exists(spec.Params[(cursor.ParamIndex + 1)..], static parameter => parameter.Required);
        int start = UIChat.PickingWhisperTarget ? 0 : Math.Min(cursor.Start, Input.Text.Length);
        string written = UIChatActions.StripQuotes(Input.Text[start..]).Trim();
        if (index >= 0 && lines[index].Value is { } value && (needsMore || !written.Equals(value, StringComparison.OrdinalIgnoreCase)))
        {
            Take(index);
            return spec == null || needsMore || !spec.SubmitOnSelect;
        }
        return spec != null
            && WarnMissingParam(spec, UIChatActions.TokenizeParamValues(Input.Text[(Input.Text.IndexOf(' ') + 1)..], spec.Params.Length));
    }

    /// <summary>Says which parameter is missing.</summary>
    static bool WarnMissingParam(ChatCommandSpec spec, List<string> values)
    {
        int missing = Array.FindIndex(spec.Params,
            parameter => parameter.Required && string.IsNullOrWhiteSpace(values.ElementAtOrDefault(Array.IndexOf(spec.Params, parameter))));
        if (missing < 0) return false;
        string usage = string.Join(" ", [$"/{spec.Name}", .. spec.Params.Select(static parameter => parameter.Token)]);
        UIChat.sendMessage($"Missing {spec.Params[missing].Name}.  Usage: {usage}".Trim(), "warning");
        return true;
    }
}
