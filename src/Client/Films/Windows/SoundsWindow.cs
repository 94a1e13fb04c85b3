using Everglow.Audio;
using Everglow.Editing;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Films;

/// <summary>All music, or all sounds, that a page can start and stop.</summary>
public sealed class SoundsWindow : Component
{
    [Required] public TextLabel MusicWindowHeader = null!;
    [Required] public RowList list = null!;

    /// <summary>Whether it lists the music, and not the sounds.</summary>
    bool isMusic;

    static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;

    protected override void OnEnabled() => Hear(Editor.Refreshed, Fill);

    public void Show(bool music)
    {
        isMusic = music;
        Fill();
    }

    void Fill()
    {
        var entries = isMusic ? Tracks().ToList() : [.. Sounds()];
        MusicWindowHeader.Text = !isMusic ? "SFX Properties" : entries.Count > 0 ? "Music Properties" : "No Music Loaded";
        list.Show(entries, static (row, entry) => row.Get<SoundItem>()!.Show(entry), static (a, b) => a.Text == b.Text);
    }

    static IEnumerable<SoundEntry> Tracks() => (Music.Instance?.Tracks ?? new Dictionary<int, Music.Track>()).OrderBy(static it => it.Key)
        .Select(static it => new SoundEntry($"{it.Key} - {it.Value.name}",
            Play(Editor.music, "Music", () => Editor.Properties_PlayMusic(it.Key)), () => Editor.Properties_StopMusic(it.Key)));

    static IEnumerable<SoundEntry> Sounds()
    {
        for (int i = 0; i < Editor.player.sfxList.Count; i++)
        {
            int list = i;
            yield return new($"{list}");
            foreach (var track in Editor.player.sfxList[list]?.MixerTracks ?? [])
                if ((track.Name ?? track.Clip?.Name) is { } name)
                    yield return new(name, Play(Editor.sounds, "Sounds", () => Editor.Properties_PlaySound(list, name)),
                        () => Editor.Properties_StopSound(list, name));
        }
        yield return new("Engine");
        // The first one is the silence that buttons may have.
        foreach (string name in AudioManager.EngineSoundNames.Skip(1))
            yield return new(name, Play(Editor.sounds, "Sounds", () => Editor.Properties_EnginePlaySound(name)),
                () => Editor.Properties_StopEngineSound(name));
    }

    /// <summary>Lets the page play something, and says so if staff do not hear it.</summary>
    static Action Play(SettingPair heard, string what, Action play) => () =>
    {
        play();
        if (!heard.Value) Editor.Tell($"You do not hear it while \"{what}\" above the stage is off.");
    };
}

/// <summary>A track or a sound; without actions, the headline of those below it.</summary>
public sealed record SoundEntry(string Text, Action? Play = null, Action? Stop = null);

/// <summary>The row of one.</summary>
public sealed class SoundItem : Component
{
    [Required] public TextLabel text = null!;
    [Required] public Button play = null!, stop = null!;

    SoundEntry? shown;

    protected override void OnCreated()
    {
        play.Clicked.Add(() => shown?.Play?.Invoke());
        stop.Clicked.Add(() => shown?.Stop?.Invoke());
    }

    public void Show(SoundEntry entry)
    {
        shown = entry;
        text.Text = entry.Text;
        play.Object.IsActive = stop.Object.IsActive = entry.Play != null;
    }
}
