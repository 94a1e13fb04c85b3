using Everglow.Audio;
using Everglow.World;

namespace Everglow.Story;

// What the lines of a page do.
public sealed partial class Dialogger_Manager
{
    readonly Dictionary<int, Dialogger_BoxController> boxes = [];
    /// <summary>The sounds that are still to come.</summary>
    readonly List<Routine> timers = [];

    /// <summary>Whether text boxes vanish while the camera moves.</summary>
    bool invisoboxGlobal;

    /// <summary>In the editor: whether sounds, and music, are left out.</summary>
    [CodeOnly] public bool blockSounds { get; set; }
    /// <inheritdoc cref="blockSounds"/>
    [CodeOnly] public bool blockMusic { get; set; }

    /// <summary>Whether the music of the film goes on behind its end.</summary>
    public bool IsAreaMusicOverride { get; private set; }
    /// <summary>The music that the map may keep: what has played last, or else what was loaded.</summary>
    public int? CutsceneSoundtrackID { get; private set; }

    public IReadOnlyCollection<Dialogger_BoxController> boxList => boxes.Values;
    public Dialogger_BoxController? GetBoxFromID(int id) => boxes.GetValueOrDefault(id);

    /// <summary>Whether text boxes are hidden for now.</summary>
    public bool CheckInvisoboxes() => invisoboxGlobal && cam.IsMoving;

    void RunCommand(Dialogger_Command line)
    {
        switch (line.Command)
        {
            case "SpawnBox": ReadCommand_SpawnBox(line.GetInt(0)); break;
            case "FadeToBlack":
                fader.FadeToBlack();
                if (pageNumber == Pages.Count - 1) ReadCommand_SetTimer(LastFade);
                break;
            case "FadeFromBlack": fader.FadeFromBlack(); break;
            case "CutToBlack": fader.Cut(true); break;
            case "CutFromBlack": fader.Cut(false); break;
            case "CompleteFlag" when editor: Log.Info("A complete flag was called, but we're in the editor"); break;
            case "CompleteFlag": Finish(); break;
            case "Music": ReadCommand_Music(line.GetString(0), line.GetInt(1)); break;
            case "Sound": ReadCommand_Sound(line.GetInt(0), line.GetString(1), line.GetString(2), line.GetString(3)); break;
            case "EngineSFX": ReadCommand_EngineSFX(line.GetString(0), line.GetString(1), line.GetString(2)); break;
            case "Invisibox": invisoboxGlobal = true; break;
            case "OverrideMapMusic": IsAreaMusicOverride = true; break;
            case "Load" when pageNumber == 0: loads.Add(line); break;
            default:
                if (pageNumber > 0) Stage(line);
                else if (line.Command is "Box" or "Object" or "Actor" or "Camera") Complain("Stop it");
                else if (line.Command == "Buttons")
                    Complain("No, we can't have branching paths on the loading frame. That would be a 'Choose your own crash'");
                break;
        }
    }

    void Complain(string about) => Log.Warning($"cutscene {dData.ID}, page {pageNumber}: {about}");

    /// <summary>What has no place on the page that loads.</summary>
    void Stage(Dialogger_Command line)
    {
        switch (line.Command)
        {
            case "Box": ReadCommand_Box(line); break;
            case "Object": ReadCommand_Object(line); break;
            case "Actor": ReadCommand_Actor(line); break;
            case "Camera": ReadCommand_Camera(line); break;
            case "Timer": ReadCommand_SetTimer(line.GetFloat(0)); break;
            case "Buttons": choices.ShowOptions(line); break;
            // Staff who turn to a page that leads on must see it.
            case "Redirect" when !editor || respectRedirects && isGoingOn: GoTo(line.GetString(0)); break;
            case "Load": Complain("Stop it"); break;
        }
    }

    void ReadCommand_Box(Dialogger_Command line) => Find(boxes, line)?.Show(line);
    void ReadCommand_Object(Dialogger_Command line) => Find(actors, line)?.Show(line);
    void ReadCommand_Actor(Dialogger_Command line) => Find(actors, line)?.Play(line);
    void ReadCommand_Camera(Dialogger_Command line) => cam.Show(line);

    T? Find<T>(IReadOnlyDictionary<int, T> all, Dialogger_Command line) where T : class
    {
        int number = line.GetInt(0);
        if (all.TryGetValue(number, out var found)) return found;
        Complain(line.Command == "Box" ? "You're trying to call a text box that doesn't exist. How are you even doing that?"
            : $"You're trying to call an {line.Command.ToLowerInvariant()} (ID {number}) that doesn't exist. "
                + "Something either failed to load or you removed it on the setup screen.");
        return null;
    }

    /// <summary>Makes a text box, which is hidden until a page shows it.</summary>
    public void ReadCommand_SpawnBox(int id)
    {
        if (boxes.ContainsKey(id) || Templates.Make("Box_Container", boxParent)?.Get<Dialogger_BoxController>() is not { } box) return;
        box.Prepare(this, id);
        boxes.Add(id, box);
    }

    /// <param name="time">In seconds, as the page has it; nothing is at once.</param>
    void AddTimer(string time, Action onTimerComplete)
    {
        float seconds = Dialogger_Command.ReadNumber(time.Split(' ')[0]);
        if (seconds > 0) timers.Add(Run(After(seconds, onTimerComplete)));
        else onTimerComplete();
    }

    static IEnumerator<Wait> After(float seconds, Action act)
    {
        yield return Wait.Seconds(seconds);
        act();
    }

    public void ReadCommand_Music(string action, int track)
    {
        if (blockMusic) return;
        if (action == "Stop") Music.Stop();
        if (action != "Play" || Music.Instance is not { } music || !music.Tracks.ContainsKey(track)) return;
        music.PlayTrack(track, false);
        CutsceneSoundtrackID = track;
    }

    /// <param name="list">The place of its list among those that the film loads.</param>
    void ReadCommand_Sound(int list, string name, string action, string delay) =>
        AddTimer(action == "Play" ? delay : "", () => SoundAction(list, name, action));

    void SoundAction(int list, string name, string action)
    {
        if (blockSounds) return;
        var player = sounds.ElementAtOrDefault(list);
        if (action == "Play") player?.Play(name);
        if (action != "Stop") return;
        AudioManager.StopAll(name);
        player?.FindTrack(name)?.Stop();
    }

    /// <summary>Ends all sounds that the film has loaded, and those that are still to come.</summary>
    public void KillSounds()
    {
        DropTimers();
        foreach (var player in sounds) player?.MixerTracks.ForEach(static track => track.Stop());
    }

    /// <summary>Ends the sounds of a page and of those that have followed it, and all that are still to come.</summary>
    public void EndSoundsSince(int page)
    {
        DropTimers();
        var lines = way.Skip(way.LastIndexOf(page)).Where(one => one < Pages.Count)
            .SelectMany(one => Pages[one]).Select(static line => Dialogger_Command.Create(line)).ToList();
        RunCommands([.. lines.Where(static line => line.Command == "Sound").Select(static line => line.With(2, "Stop").ToString()),
            .. lines.Where(static line => line.Command == "EngineSFX").Select(static line => line.With(1, "Stop").With(2, "").ToString())]);
    }

    void DropTimers()
    {
        timers.ForEach(static sound => sound.Stop());
        timers.Clear();
    }

    /// <summary>Plays or stops a sound of the game itself.</summary>
    void ReadCommand_EngineSFX(string name, string action, string delay) => AddTimer(delay, () => EngineSoundAction(name, action));

    void EngineSoundAction(string name, string action)
    {
        if (blockSounds) return;
        if (action == "Stop") AudioManager.StopAll(name);
        else if (action == "Play" && AudioManager.FindEngineSound(name) is { } track)
            AudioManager.Play(SoundRequest.For(track).AsCinematic());
    }
}
