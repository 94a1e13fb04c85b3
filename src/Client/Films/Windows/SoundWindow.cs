using Everglow.Editing;
using Everglow.Engine.Text;
using Everglow.Story;

namespace Everglow.Films;

/// <summary>One sound of the page, and when it starts.</summary>
public sealed class SoundWindow : Component
{
    [Required] public TextLabel Sound_Header = null!;
    [Required] public PropertyRow Sound_TimerField = null!;
    [Required] public SceneObject buttonShelf_Sound_Timer = null!;

    /// <summary>The line that plays or stops it.</summary>
    string currentSoundCom = "";

    static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;

    protected override void OnCreated() => Sound_TimerField.Edited.Add(() =>
        currentSoundCom = Editor.Properties_ChangeSoundTimer(currentSoundCom, Sound_TimerField.Number()));

    protected override void OnEnabled() => Hear(Editor.Refreshed, Fill);

    public void Show(string sound)
    {
        currentSoundCom = sound;
        Fill();
    }

    void Fill()
    {
        var sound = Dialogger_Command.Create(currentSoundCom);
        bool isOfGame = sound.Command == "EngineSFX";
        // A step back makes it another line. What stops the same sound stays apart.
        if (!Editor.Page.Contains(currentSoundCom))
            currentSoundCom = Editor.Page.FindLast(PageLines.Of(sound.Command, sound.Params.Take(isOfGame ? 2 : 3))) ?? currentSoundCom;
        sound = Dialogger_Command.Create(currentSoundCom);
        int name = isOfGame ? 0 : 1;
        Sound_Header.Text = sound.GetString(name);
        buttonShelf_Sound_Timer.IsActive = sound.GetString(name + 1) == "Play";
        Sound_TimerField.Show(sound.GetString(name + 2).Split(' ')[0]);
    }
}
