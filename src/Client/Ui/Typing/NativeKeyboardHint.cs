using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>Lets a phone's own keyboard write into a field, with a hint for its line.</summary>
public sealed class NativeKeyboardHint : Component
{
    static NativeKeyboardHint? owner;

    public string hint = "";
    /// <summary>Whether the field stays in sight above the keyboard, which then needs no line of its own.</summary>
    public bool isAbove;
    /// <summary>Whether the field is for a name, which the keyboard begins with a capital letter.</summary>
    public bool isName;

    TextInput field = null!;
    ITouchKeyboard? keyboard;
    string originalText = "", lastTyped = "";
    bool wasFocused;

    /// <summary>Adds a hint to a field.</summary>
    public static NativeKeyboardHint? Attach(TextInput? field, string hint)
    {
        if (!field.IsAlive()) return null;
        var it = field.Object.Get<NativeKeyboardHint>() ?? field.Object.Add<NativeKeyboardHint>();
        it.hint = hint;
        return it;
    }

    protected override void OnCreated()
    {
        field = Object.Get<TextInput>()!;
        if (!Platform.IsAndroid) return;
        if (field.Validator != null || field.Kind is InputKind.Integer or InputKind.Decimal)
            Log.Warning($"NativeKeyboardHint: {Object.Name} validates its input, which this component bypasses.");
    }

    protected override void OnEnabled() => field.Ended.Add(OnEnded);

    protected override void OnDisabled()
    {
        field.Ended.Remove(OnEnded);
        Close();
        wasFocused = false;
    }

    void OnEnded(string _)
    {
        if (keyboard == null) return;
        Take();
        Close();
    }

    protected override void OnLateUpdate()
    {
        if (!Platform.IsAndroid) return;
        if (keyboard is { Status: not KeyboardStatus.Visible }) OnClosedByPlayer();
        else if (keyboard != null) Take();
        else if (field.IsEditing && !wasFocused) Open();
        wasFocused = field.IsEditing;
    }

    void Open()
    {
        if (TouchKeyboard.Device is not { EditsInPlace: false } device || field.ReadOnly) return;
        (field.KeysElsewhere, originalText) = (true, field.Text);
        string placeholder = hint != "" ? hint : field.Placeholder.OrNull()?.Text ?? "";
        bool hasSeveralLines = field.Lines != InputLines.Single;
        device.Open(new(field.Text, placeholder, field.Kind == InputKind.Password, hasSeveralLines, field.Limit, isName, !isAbove));
        (keyboard, owner, lastTyped) = (device, this, field.Text);
    }

    /// <summary>Copies the typed text into the field.</summary>
    /// <remarks>Changes by the game, such as clearing a sent line, are copied back to the keyboard.</remarks>
    void Take()
    {
        if (keyboard!.Text != lastTyped)
        {
            field.Text = keyboard.Text;
            field.Caret = field.Anchor = field.Text.Length;
        }
        if (keyboard.Text != field.Text) keyboard.Text = field.Text;
        lastTyped = field.Text;
    }

    void OnClosedByPlayer()
    {
        var status = keyboard!.Status;
        Take();
        keyboard = null;
        if (owner == this) owner = null;
        if (!field.IsEditing) return;
        if (status == KeyboardStatus.Canceled) field.Text = originalText;
        if (status == KeyboardStatus.Done) field.Submitted.Raise(field.Text);
        field.Deactivate();
    }

    /// <summary>Hides the keyboard, unless another field uses it by now.</summary>
    void Close()
    {
        if (owner == this)
        {
            keyboard?.Close();
            owner = null;
        }
        keyboard = null;
    }
}
