using Everglow.Editing;
using Everglow.Engine.Ui;
using Everglow.Forge;

namespace Everglow.Films;

/// <summary>A word or a time that the shown page carries, such as its label.</summary>
public sealed class PageField : Component
{
    /// <summary>The command that carries it.</summary>
    public string command = "";
    /// <summary>Whether it is a number of seconds.</summary>
    public bool isTime;

    Dialogger_EditorManager editor = null!;
    TextInput field = null!;
    Color usual;

    SceneObject Part(string name) => Object.Find(name)!;

    protected override void OnStart()
    {
        editor = Dialogger_EditorManager.Instance!;
        field = Part("Field").Get<TextInput>()!;
        usual = field.Label!.Color;
        Hear(field.Ended, _ =>
        {
            if (field.WasCancelled) Show();
            else Write();
        });
        Hear(editor.Settling, Write);
        Hear(editor.Refreshed, Show);
        Hear(Part("Add").Get<Button>()!.Clicked, Write);
        Hear(Part("Remove").Get<Button>()!.Clicked, () => Put(""));
        Show();
    }

    bool IsJump => command == "Redirect";
    string Stored => IsJump ? editor.GoesTo : editor.ValueOf(command);

    void Show()
    {
        string value = Stored;
        if (!field.IsEditing) field.Text = value;
        (Part("Add").IsActive, Part("Remove").IsActive) = (value == "" && !editor.IsSetup, value != "");
        field.Interactable = !editor.IsSetup;
        field.Label!.Color = IsJump && editor.IsMissing(value) ? SkillForgeTheme.Instance.dangerText : usual;
    }

    void Write()
    {
        string value = field.Text.Trim();
        float seconds = 0;
        if (value == Stored) return;
        if (editor.IsSetup || isTime && value != "" && !FieldValue.Read(value, ref seconds)) Show();
        else Put(value, seconds);
    }

    /// <param name="seconds">The same if it is a time.</param>
    void Put(string value, float seconds = 0)
    {
        if (IsJump) editor.LeadTo(value);
        else if (isTime) editor.TurnAfter(seconds);
        else if (value == "") editor.Put(command);
        else editor.Put(command, value);
    }
}
