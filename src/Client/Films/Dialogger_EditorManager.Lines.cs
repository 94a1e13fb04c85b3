using Everglow.Assets;
using Everglow.Story;

namespace Everglow.Films;

// Lines of the page that do not stand on the stage, and the cast.
public sealed partial class Dialogger_EditorManager
{
    static readonly string[] fades = ["FadeToBlack", "FadeFromBlack", "CutToBlack", "CutFromBlack"];

    /// <summary>Changes the lines of the page, and shows it anew.</summary>
    public void Rewrite(Action<List<string>> change)
    {
        if (IsSetup)
        {
            ChangeCast(() => change(Page));
            return;
        }
        Settle();
        change(Page);
        PutJumpBehind();
        mustShow = true;
        history.Touch();
    }

    /// <summary>Puts a command in place of those with its name; without values it only goes.</summary>
    public void Put(string command, params string[] values) => Rewrite(page =>
    {
        page.DeleteConflictingCommands(command);
        if (values.Length > 0) page.WriteCommand(command, values);
    });

    /// <summary>Lets the page turn by itself after some seconds; with none it waits for the player.</summary>
    public void TurnAfter(float seconds)
    {
        Log.Info(seconds > 0 ? "Timer added" : "Timer removed");
        if (seconds > 0) Put("Timer", $"{seconds}");
        else Put("Timer");
    }

    public void Properties_PlayMusic(int track) => PutMusic("Play", track);
    public void Properties_StopMusic(int track) => PutMusic("Stop", track);

    void PutMusic(string action, int track)
    {
        Log.Info($"{action}Music called ID {track}");
        Put("Music", action, $"{track}", "");
    }

    public void Properties_ClearMusic(int track) => Rewrite(page =>
    {
        Log.Info($"ClearMusic called ID {track}");
        page.DeleteConflictingCommands("Music", "Play", track);
        page.DeleteConflictingCommands("Music", "Stop", track);
        player.ReadCommand_Music("Stop", track);
    });

    /// <param name="list">The number of the sound list, in the order in which the film loads them.</param>
    public void Properties_PlaySound(int list, string name) => Rewrite(page =>
    {
        Log.Info($"PlaySound called ID {list} with name: {name}");
        page.DeleteConflictingCommands("Sound", list, name, "Stop");
        page.WriteCommand("Sound", $"{list}", name, "Play", "0");
    });

    public void Properties_StopSound(int list, string name) => Rewrite(page =>
    {
        page.DeleteConflictingCommands("Sound", list, name, "Stop");
        page.DeleteConflictingCommands("Sound", list, name, "Play", 0);
        page.WriteCommand("Sound", $"{list}", name, "Stop", "");
    });

    public void Properties_ClearSound(int list, string name) => DestroySound("Sound", list, name);

    public void Properties_EnginePlaySound(string name) => PutEngineSound(name, "Play", "0");
    public void Properties_StopEngineSound(string name) => PutEngineSound(name, "Stop", "");
    public void Properties_ClearEngineSound(string name) => DestroySound("EngineSFX", name);

    void DestroySound(string command, params object[] values) => Rewrite(page =>
    {
        Log.Info($"Destroying sound: {command}{{{string.Join('|', values)}");
        page.DeleteConflictingCommands(command, values);
    });

    void PutEngineSound(string name, string action, string delay) => Rewrite(page =>
    {
        page.DeleteConflictingCommands("EngineSFX", name);
        page.WriteCommand("EngineSFX", name, action, delay);
    });

    /// <summary>Lets a sound of the page begin later. Sounds of the game itself wait for whole seconds.</summary>
    /// <param name="line">The line of the sound.</param>
    /// <returns>The line as it is then.</returns>
    public string Properties_ChangeSoundTimer(string line, float seconds)
    {
        var sound = Dialogger_Command.Create(line);
        string later = (sound.Command == "EngineSFX" ? sound.With(2, $"{MathF.Round(seconds)}") : sound.With(3, $"{seconds}")).ToString();
        // Its place stays, also in the list of the page, where the next click may be on its way.
        Rewrite(page =>
        {
            if (page.IndexOf(line) is >= 0 and var at) page[at] = later;
        });
        return later;
    }

    /// <summary>Lets the page fade or cut to black or from it, or, with an empty word, neither.</summary>
    public void SetFade(string word) => Rewrite(page =>
    {
        foreach (string fade in fades) page.DeleteConflictingCommands(fade);
        if (word != "") page.WriteWord(word);
    });

    /// <summary>Whether the film as a whole has a mark, such as "Invisibox".</summary>
    public bool HasMark(string word) => Pages[0].CheckConflictingCommands(word);

    public void SetMark(string word, bool isOn)
    {
        Settle();
        DeleteAllReferencesTo(word);
        if (isOn) Pages[0].WriteWord(word);
        mustShow = true;
        history.Touch();
    }

    /// <summary>Leaves one line on each page for each thing: the first.</summary>
    [Bindable]
    public void Button_RT_RemoveDuplicates()
    {
        Settle();
        int before = Pages.Sum(static page => page.Count);
        foreach (var page in Pages.Skip(1)) RemoveDuplicatesOnPage(page);
        int gone = before - Pages.Sum(static page => page.Count);
        mustShow = true;
        history.Touch();
        Tell(gone == 0 ? "no duplicates" : $"{gone} duplicates removed; Undo brings them back");
    }

    static void RemoveDuplicatesOnPage(List<string> page)
    {
        // What somebody plays holds until he plays something else.
        var played = new Dictionary<string, string>();
        page.RemoveAll(text =>
        {
            if (text == "") return false;
            var line = Dialogger_Command.Create(text);
            string thing = ThingOf(line), state = line.Command == "Actor" ? line.GetString(1) : "";
            bool isAgain = played.GetValueOrDefault(thing) == state;
            played[thing] = state;
            return isAgain;
        });
    }

    /// <summary>A line up to the values that say whom it is about.</summary>
    static string ThingOf(Dialogger_Command line) =>
        string.Join('|', [line.Command, .. line.Params.Take(line.Command switch { "Camera" => 0, "Sound" => 2, _ => 1 })]);

    /// <summary>Changes what the film loads, and loads it anew.</summary>
    void ChangeCast(Action change)
    {
        Settle();
        change();
        ResetScene(dData);
        history.Touch();
        Refreshed.Raise();
    }

    /// <param name="kind">"npc", "player", "actor", "bg", "music" or "sfx".</param>
    /// <param name="links">Which ones: each a number, a picture, or an archive and a name.</param>
    public void AddToCast(string kind, params IEnumerable<string> links)
    {
        bool isHidden = false;
        ChangeCast(() =>
        {
            foreach (string link in links)
            {
                int id = kind == "music" ? Free(ref dData.trackCount, "Load") : Free(ref dData.idCount, "Load");
                Pages[0].WriteCommand("Load", $"{id}", link, kind);
                if (kind is not ("music" or "sfx")) isHidden |= HideOnFinishedPages(ActorLine.Usual(id, kind == "bg"));
            }
        });
        if (isHidden) Tell("Hidden on earlier pages. Open an eye there.");
    }

    /// <summary>Keeps a new one off the pages on which others have their places.</summary>
    /// <returns>Whether there are any.</returns>
    bool HideOnFinishedPages(Dialogger_Command newcomer)
    {
        var finished = Pages.Skip(1).Where(static page => page.CheckConflictingCommands("Object")).ToList();
        foreach (var page in finished) page.WriteWord(newcomer.With(ActorLine.Visible, "0").ToString());
        return finished.Count > 0;
    }

    /// <summary>Loads an archive, and lists what can be added of it.</summary>
    /// <param name="prefID">The number of the archive.</param>
    /// <param name="type">What is added: "actor" or "sfx".</param>
    public void SpawnSearchBox(int prefID, string type)
    {
        if (Templates.Make("SearchBox", Transform)?.Get<Dialogger_SearchBoxManager>() is not { } box) return;
        var loader = new BundleLoader(prefID);
        loader.onError = error =>
        {
            Warn($"Archive {prefID} cannot be loaded: {error}");
            box.CloseClicked();
        };
        box.Boot(loader, $"{prefID}", type);
    }

    /// <summary>Takes something out of the film, with all lines that need it.</summary>
    /// <param name="load">The line that loads it.</param>
    public void Delete_Actor(string load) => ChangeCast(() =>
    {
        var line = Dialogger_Command.Create(load);
        int id = line.GetInt(0), list = Pages[0].FindAll(static it => it.StartsWith("Load{") && it.EndsWith("|sfx}")).IndexOf(load);
        Pages[0].Remove(load);
        switch (line.GetString(2))
        {
            case "music":
                DeleteAllReferencesTo("Music", "Play", id);
                DeleteAllReferencesTo("Music", "Stop", id);
                break;
            case "sfx": Pages.ForEach(page => ForgetSounds(page, list)); break;
            default:
                DeleteAllReferencesTo("Object", id);
                DeleteAllReferencesTo("Actor", id);
                break;
        }
    });

    void DeleteAllReferencesTo(string command, params object[] values)
    {
        foreach (var page in Pages) page.DeleteConflictingCommands(command, values);
    }

    /// <summary>Removes the sounds of a list. Those of later lists go by their place, which is another one now.</summary>
    static void ForgetSounds(List<string> page, int list)
    {
        page.DeleteConflictingCommands("Sound", list);
        for (int i = 0; i < page.Count; i++)
            if (Dialogger_Command.Create(page[i]) is { Command: "Sound" } sound && sound.GetInt(0) > list)
                page[i] = sound.With(0, $"{sound.GetInt(0) - 1}").ToString();
    }
}
