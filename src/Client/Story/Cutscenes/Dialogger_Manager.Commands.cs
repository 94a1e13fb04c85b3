using Everglow.Audio;
using Everglow.World;

namespace Everglow.Story;

// What the lines of a page do.
public sealed partial class Dialogger_Manager
{
    readonly Dictionary<int, Dialogger_BoxController> boxes = [];

    /// <summary>Whether text boxes vanish while the camera moves.</summary>
    bool hidesBoxes;

    bool IsLastPage => Page == Pages.Count - 1;

    void RunCommand(Dialogger_Command line)
    {
        switch (line.Command)
        {
            case "SpawnBox": SpawnBox(line.GetInt(0)); break;
            case "FadeToBlack":
                fader.ToBlack();
                if (IsLastPage) pageTimer = LastFade;
                break;
            case "FadeFromBlack": fader.FromBlack(); break;
            case "CutToBlack": fader.Cut(true); break;
            case "CutFromBlack": fader.Cut(false); break;
            case "CompleteFlag": EndPressed(); break;
            case "Music": PlayMusic(line.GetString(0), line.GetInt(1)); break;
            case "Sound": Later(line.GetString(3), () => PlaySound(line.GetInt(0), line.GetString(1), line.GetString(2))); break;
            case "EngineSFX": Later(line.GetString(2), () => PlayEngineSound(line.GetString(0), line.GetString(1))); break;
            case "Invisibox": hidesBoxes = true; break;
            case "OverrideMapMusic": keepsMusic = true; break;
            case "Load" when Page == 0: Load(line.GetInt(0), line.GetString(1), line.GetString(2)); break;
            default:
                if (Page > 0) Stage(line);
                else if (line.Command is "Box" or "Object" or "Actor" or "Camera") Complain("Stop it");
                else if (line.Command == "Buttons") Complain("No, we can't have branching paths on the loading frame. That would be a 'Choose your own crash'");
                break;
        }
    }

    void Complain(string about) => Log.Warning($"cutscene {id}, page {Page}: {about}");

    /// <summary>What has no place on the page that loads.</summary>
    void Stage(Dialogger_Command line)
    {
        switch (line.Command)
        {
            case "Box": Find(boxes, line)?.Show(line); break;
            case "Object": Find(actors, line)?.Place(line); break;
            case "Actor": Find(actors, line)?.Play(line.GetString(1), line.GetFloat(3)); break;
            case "Camera": stage.MoveCamera(line); break;
            case "Timer": pageTimer = line.GetFloat(0); break;
            case "Buttons": choices.Show(line); break;
            case "Redirect": GoTo(line.GetString(0)); break;
            case "Load": Complain("Stop it"); break;
        }
    }

    T? Find<T>(Dictionary<int, T> all, Dialogger_Command line) where T : class
    {
        int number = line.GetInt(0);
        if (all.TryGetValue(number, out var found)) return found;
        Complain(line.Command == "Box" ? "You're trying to call a text box that doesn't exist. How are you even doing that?"
            : $"You're trying to call an {line.Command.ToLowerInvariant()} (ID {number}) that doesn't exist. Something either failed to load or you removed it on the setup screen.");
        return null;
    }

    void SpawnBox(int number)
    {
        if (boxes.ContainsKey(number) || Templates.Make("Box_Container", boxParent)?.Get<Dialogger_BoxController>() is not { } box) return;
        box.Prepare(() => hidesBoxes && stage.IsMoving);
        boxes.Add(number, box);
    }

    /// <summary>A written time in seconds; nothing is at once.</summary>
    void Later(string delay, Action act)
    {
        float seconds = delay.Split(' ')[0] is { Length: > 0 } text ? float.Parse(text) : 0;
        if (seconds > 0) Run(After(seconds, act));
        else act();
    }

    static IEnumerator<Wait> After(float seconds, Action act)
    {
        yield return Wait.Seconds(seconds);
        act();
    }

    void PlayMusic(string action, int track)
    {
        if (action == "Stop") Music.Stop();
        if (action != "Play" || Music.Instance is not { } music || !music.Tracks.ContainsKey(track)) return;
        music.PlayTrack(track, false);
        ownMusic = track;
    }

    void PlaySound(int player, string name, string action)
    {
        if (action == "Stop") AudioManager.StopAll(name);
        else if (action == "Play" && player >= 0 && player < sounds.Count) sounds[player].Play(name);
    }

    static void PlayEngineSound(string name, string action)
    {
        if (action == "Stop") AudioManager.StopAll(name);
        else if (action == "Play" && AudioManager.FindEngineSound(name) is { } track) AudioManager.Play(SoundRequest.For(track).AsCinematic());
    }
}
