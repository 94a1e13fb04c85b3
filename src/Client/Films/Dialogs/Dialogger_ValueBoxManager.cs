using Everglow.Engine.Platform;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Films;

/// <summary>Asks for a value, or for two. There is one at a time.</summary>
public sealed class Dialogger_ValueBoxManager : Component
{
    static Dialogger_ValueBoxManager? current;

    [Required] public TextLabel topName = null!, bottomName = null!;
    [Required] public TextInput field = null!, tagField = null!;
    /// <summary>Holds the second field.</summary>
    [Required] public SceneObject OptionMode = null!;

    Func<string, string, bool> accept = static (_, _) => true;

    /// <param name="hint">An example.</param>
    /// <param name="accept">Gets what was typed when Enter is pressed. If it returns false, the dialog stays for another try.</param>
    /// <param name="value">What the field holds at first.</param>
    public static void CallValueBox(string title, string hint, Func<string, bool> accept, string value = "") =>
        SpawnValueBox(title, "", hint, value, (text, _) => accept(text));

    /// <summary>Asks for a name, and for the key that belongs to it.</summary>
    public static void AskLogin(string title, string keyTitle, string name, Action<string, string> set)
    {
        var box = SpawnValueBox(title, keyTitle, "", name, (text, key) =>
        {
            set(text, key);
            return true;
        });
        if (box != null) box.tagField.Kind = InputKind.Password;
    }

    static Dialogger_ValueBoxManager? SpawnValueBox(string top, string bottom, string hint, string value, Func<string, string, bool> accept)
    {
        current.OrNull()?.Object.Destroy();
        var made = Templates.Make("ValueBox", Dialogger_EditorManager.Instance!.Transform);
        if (made?.Get<Dialogger_ValueBoxManager>() is not { } box) return null;
        (current, box.accept, box.field.Text) = (box, accept, value);
        box.ChangeLayout(top, bottom, bottom != "");
        if (box.field.Placeholder is { } example) example.Text = hint;
        box.field.Activate();
        return box;
    }

    /// <param name="compound">Whether there are two fields.</param>
    void ChangeLayout(string top, string bottom, bool compound) =>
        (topName.Text, bottomName.Text, OptionMode.IsActive) = (top, bottom, compound);

    protected override void OnEnabled()
    {
        Hear(field.Submitted, _ => ChooseBehavior());
        Hear(tagField.Submitted, _ => ChooseBehavior());
        Hear(field.Ended, _ => CloseIfCancelled(field));
        Hear(tagField.Ended, _ => CloseIfCancelled(tagField));
    }

    void CloseIfCancelled(TextInput typed)
    {
        if (typed.WasCancelled) Close();
    }

    void ChooseBehavior()
    {
        using var press = PlayerPress.Handle();          // Enter, which may open a page
        if (accept(field.Text.Trim(), tagField.Text)) Close();
        else Host.Current.Post(field.Activate);          // the field ends behind this
    }

    [Bindable] public void Close() => Object.Destroy();
}
