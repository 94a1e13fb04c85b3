using Everglow.Editing;
using Everglow.Engine.Text;
using Everglow.Story;

namespace Everglow.Films;

/// <summary>One sound of the page, and when it starts.</summary>
public sealed class SoundWindow : Component
{
    [Required] public TextLabel title = null!;
    [Required] public PropertyRow delay = null!;
    [Required] public SceneObject shelf = null!;

    /// <summary>The line that plays or stops it.</summary>
    [CodeOnly] public string Line { get; set; } = "";

    static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;

    protected override void OnCreated() => delay.Edited.Add(() => Editor.Properties_ChangeSoundTimer(Line, delay.Number()));

    protected override void OnEnabled()
    {
        Hear(Editor.Refreshed, Fill);
        Fill();
    }

    void Fill()
    {
        var sound = Dialogger_Command.Create(Line);
        bool isOfGame = sound.Command == "EngineSFX";
        // Its line is another one after each change.
        Line = Editor.Page.FindLast(isOfGame ? PageLines.Of("EngineSFX", sound.GetString(0)) : PageLines.Of("Sound", sound.GetString(0), sound.GetString(1))) ?? Line;
        sound = Dialogger_Command.Create(Line);
        int name = isOfGame ? 0 : 1;
        title.Text = sound.GetString(name);
        shelf.IsActive = sound.GetString(name + 1) == "Play";
        delay.Show(sound.GetString(name + 2).Split(' ')[0]);
    }
}
