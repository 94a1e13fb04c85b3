using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Staff;

/// <summary>Replaces a phone's keyboard when the game pretends to run on a phone.</summary>
/// <remarks>Real keys and its own buttons write into its line.</remarks>
public sealed class SimulatedKeyboard : Component, ITouchKeyboard
{
    [Required] public UiRect Panel = null!;
    [Required] public TextLabel Line = null!, Hint = null!;
    /// <summary>The field around its line, and how much lower it is without.</summary>
    [Required] public SceneObject LineField = null!;
    public float lineRoom = 74;
    /// <summary>The template of all keys; it is part of the template of a row, inside the column of rows.</summary>
    [Required] public Button KeyModel = null!;

    static readonly string[] Rows = ["1234567890-", "qwertyuiop'", "asdfghjkl!?", "zxcvbnm,.@/"];

    KeyboardRequest request = new("", "", false, false, 0);
    readonly List<Button> letters = [];
    float height;
    string text = "";
    bool isShifted;

    public string Text
    {
        get => text;
        set
        {
            text = value;
            Line.Text = request.IsSecret ? new('•', text.Length) : text;
            Hint.Enabled = text == "";
        }
    }

    public bool EditsInPlace => false;
    public bool IsVisible => Panel.Object.IsActive;
    public float Height => IsVisible ? Panel.Size.Y * Screen.Height / ((UiRect)Transform).Size.Y : 0;
    public KeyboardStatus Status { get; private set; } = KeyboardStatus.Done;

    protected override void OnCreated()
    {
        if (!Platform.IsAndroid)
        {
            Object.IsActive = false;
            return;
        }
        TouchKeyboard.Device = this;
        height = Panel.SizeDelta.Y;
        var row = KeyModel.Transform.Parent!.Object;
        foreach (string letters in Rows)
        {
            var made = row.Clone(row.Transform.Parent);
            var model = made.GetBelow<Button>(true)!;
            foreach (char letter in letters) MakeKey(model, letter);
            model.Object.DestroyNow();
        }
        row.DestroyNow();
        Panel.Object.IsActive = false;
    }

    void MakeKey(Button model, char letter)
    {
        var key = model.Object.Clone(model.Transform.Parent).Get<Button>()!;
        key.Text = letter.ToString();
        key.Object.Name = letter == '/' ? "Slash" : key.Text;
        key.Clicked.Add(() => Press(key.Text));
        letters.Add(key);
    }

    protected override void OnDestroyed()
    {
        if (TouchKeyboard.Device == this) TouchKeyboard.Device = null;
    }

    public void Open(KeyboardRequest wanted)
    {
        (request, Text, Status, Hint.Text) = (wanted, wanted.Text, KeyboardStatus.Visible, wanted.Placeholder);
        if (isShifted != (wanted.IsName && wanted.Text == "")) Shift();
        LineField.IsActive = wanted.ShowsText;
        Panel.SizeDelta = Panel.SizeDelta with { Y = wanted.ShowsText ? height : height - lineRoom };
        Panel.Object.IsActive = true;
    }

    public void Close() => End(KeyboardStatus.LostFocus);

    public void MeasureGap(Action<int> answer) => answer(Num.Round(Height));

    protected override void OnUpdate()
    {
        if (!IsVisible) return;
        foreach (var typed in Devices.Keyboard.Events)
            if (typed.Kind == KeyEventKind.Text) Press(typed.Text);
            else if (typed is { Kind: KeyEventKind.Down, Text: "backspace" }) Erase();
            else if (typed is { Kind: KeyEventKind.Down, Text: "enter" }) Done();
            else if (typed is { Kind: KeyEventKind.Down, Text: "escape" }) Cancel();
    }

    /// <summary>Types a letter, the first one large after Shift.</summary>
    void Press(string letter)
    {
        Type(isShifted ? Util.UppercaseFirst(letter) : letter);
        if (isShifted) Shift();
    }

    void Type(string text)
    {
        if (request.Limit == 0 || Text.Length + text.Length <= request.Limit) Text += text;
    }

    /// <summary>Changes between small and capital letters; after one capital letter they are small again.</summary>
    [Bindable]
    public void Shift()
    {
        isShifted = !isShifted;
        foreach (var key in letters) key.Text = isShifted ? key.Text!.ToUpperInvariant() : key.Text!.ToLowerInvariant();
    }

    [Bindable] public void Space() => Type(" ");

    [Bindable]
    public void Erase()
    {
        if (Text.Length > 0) Text = Text[..^1];
    }

    [Bindable] public void Done() => End(KeyboardStatus.Done);
    [Bindable] public void Cancel() => End(KeyboardStatus.Canceled);

    void End(KeyboardStatus how)
    {
        Status = how;
        Panel.Object.IsActive = false;
    }
}
