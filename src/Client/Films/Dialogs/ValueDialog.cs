using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Films;

/// <summary>Asks for a value, or for two. There is one at a time.</summary>
public sealed class ValueDialog : Component
{
    static ValueDialog? current;

    [Required] public TextLabel topName = null!, bottomName = null!;
    [Required] public TextInput field = null!, tagField = null!;
    /// <summary>Holds the second field.</summary>
    [Required] public SceneObject optionMode = null!;

    Action<string, string> set = static (_, _) => { };

    /// <param name="hint">An example.</param>
    /// <param name="set">Called with what was typed, when Enter is pressed.</param>
    public static void Ask(string title, string hint, Action<string> set) => Open(title, "", hint, (value, _) => set(value));

    /// <summary>Asks for a name, and for the key that belongs to it.</summary>
    public static void AskLogin(string title, string keyTitle, string name, Action<string, string> set)
    {
        if (Open(title, keyTitle, "", set) is not { } box) return;
        box.field.Text = name;
        box.tagField.Kind = InputKind.Password;
    }

    static ValueDialog? Open(string title, string second, string hint, Action<string, string> set)
    {
        current.OrNull()?.Object.Destroy();
        if (Templates.Make("ValueBox", Dialogger_EditorManager.Instance!.Transform)?.Get<ValueDialog>() is not { } box) return null;
        current = box;
        (box.topName.Text, box.bottomName.Text, box.optionMode.IsActive, box.set) = (title, second, second != "", set);
        if (box.field.Placeholder is { } example) example.Text = hint;
        box.field.Activate();
        return box;
    }

    protected override void OnEnabled()
    {
        Hear(field.Submitted, _ => Enter());
        Hear(tagField.Submitted, _ => Enter());
        Hear(field.Ended, _ => CloseIfCancelled(field));
        Hear(tagField.Ended, _ => CloseIfCancelled(tagField));
    }

    void CloseIfCancelled(TextInput typed)
    {
        if (typed.WasCancelled) Close();
    }

    void Enter()
    {
        Close();
        set(field.Text.Trim(), tagField.Text);
    }

    [Bindable] public void Close() => Object.Destroy();
}
