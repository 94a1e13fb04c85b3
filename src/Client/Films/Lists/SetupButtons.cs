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
        if (WithNumber(number.Text, static npc => Editor.AddToCast("npc", $"{npc}"))) number.Text = "";
    }

    [Bindable]
    public void AddPicture() => Dialogger_ValueBoxManager.CallValueBox("Load a URLPNG", "picture.png", static link =>
    {
        if (link != "") Editor.AddToCast("bg", link);
        return link != "";
    });

    [Bindable]
    public void AddMusic() => Dialogger_ValueBoxManager.CallValueBox("Music", "number of the soundtrack",
        static text => WithNumber(text, static track => Editor.AddToCast("music", $"{track}")));

    /// <param name="kind">"actor" or "sfx".</param>
    [Bindable]
    public void AddFromArchive(string kind) => Dialogger_ValueBoxManager.CallValueBox(kind == "sfx" ? "SFX" : "Load a bundle",
        "number of the archive", text => WithNumber(text, archive => Editor.SpawnSearchBox(archive, kind)));

    /// <returns>Whether it is one.</returns>
    static bool WithNumber(string text, Action<int> act)
    {
        int number = 0;
        bool isNumber = FieldValue.Read(text, ref number);
        if (isNumber) act(number);
        else Editor.Warn($"\"{text}\" is no number.");
        return isNumber;
    }
}
