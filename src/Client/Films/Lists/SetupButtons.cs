using Everglow.Editing;
using Everglow.Engine.Ui;

namespace Everglow.Films;

/// <summary>Adds people, pictures and music to what the film loads.</summary>
public sealed class SetupButtons : Component
{
    /// <summary>The number of an NPC.</summary>
    [Required] public TextInput number = null!;

    static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;

    protected override void OnEnabled() => Hear(number.Submitted, _ =>
    {
        AddNPC();
        Host.Current.Post(number.Activate);        // for the next one
    });

    [Bindable] public void AddPlayer() => Editor.AddToCast("player", "");

    [Bindable]
    public void AddNPC()
    {
        WithNumber(number.Text, static npc => Editor.AddToCast("npc", $"{npc}"));
        number.Text = "";
    }

    [Bindable]
    public void AddPicture() => ValueDialog.Ask("Load a URLPNG", "picture.png", static link =>
    {
        if (link != "") Editor.AddToCast("bg", link);
    });

    [Bindable]
    public void AddMusic() => ValueDialog.Ask("Music", "number of the soundtrack",
        static text => WithNumber(text, static track => Editor.AddToCast("music", $"{track}")));

    /// <param name="kind">"actor" or "sfx".</param>
    [Bindable]
    public void AddFromArchive(string kind) => ValueDialog.Ask(kind == "sfx" ? "SFX" : "Load a bundle", "number of the archive",
        text => WithNumber(text, archive => Editor.SpawnSearchBox(archive, kind)));

    static void WithNumber(string text, Action<int> act)
    {
        int number = 0;
        if (FieldValue.Read(text, ref number)) act(number);
        else Editor.Warn($"\"{text}\" is no number.");
    }
}
