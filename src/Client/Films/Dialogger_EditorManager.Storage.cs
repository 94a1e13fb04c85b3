using System.Net;
using System.Text;
using Everglow.Editing;
using Everglow.Engine.Platform;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Forge;
using Everglow.Story;
using Newtonsoft.Json;

namespace Everglow.Films;

// Where films are kept: in files, on the server, and until then in a draft.
public sealed partial class Dialogger_EditorManager
{
    const string UsualFile = "cutscene";
    const int MostNamed = 4;

    /// <param name="File">The file that holds it, or an earlier state of it; empty if there is none.</param>
    /// <param name="Number">Under which the server knows it; empty if it does not. Steps back and forward leave it alone.</param>
    /// <param name="Filed">The film as it was last read or written there; null if that is unknown. Another editor may write it too.</param>
    sealed record FilmWork(string File, string Number, string Film, string? Filed = null);

    static readonly Drafts drafts = new("film");

    /// <summary>What was last done with the film, and whether it is saved.</summary>
    [Required] public TextLabel fileStats = null!;
    [Required] public TextInput CutFileName = null!, DBCutscenID = null!;
    [Required] public Button undo = null!, redo = null!;
    [Required] public SceneObject saveWindow = null!, freshAnswers = null!;
    [Required] public Button saveYes = null!, saveNo = null!;
    [Required] public TextLabel saveMessage = null!, saveBody = null!;

    /// <summary>The film as it is, and as it was last saved or opened.</summary>
    StoredWork<FilmWork> work = null!;
    /// <summary>The number of its draft, and what keeps other open editors away from that.</summary>
    int draft;
    /// <inheritdoc cref="draft"/>
    IDisposable? draftHeld;
    int toldIn = -1;
    Action? agreed, declined;

    static SkillForgeTheme Theme => SkillForgeTheme.Instance;
    static FileFolder Files => Desktop.Files.Folder("cutscenes");

    string number => work.Now.Number;
    bool IsSaved => !work.IsChanged;

    /// <summary>Tells staff something, until the film changes.</summary>
    public void Tell(string what) => Tell(what, IsSaved ? Theme.textMuted : Theme.amber);

    /// <summary>Tells what could not be done.</summary>
    public void Warn(string what)
    {
        Log.Warning($"cutscene editor: {what}");
        Tell(what, Theme.amber);
    }

    void Tell(string what, Color color) => (toldIn, fileStats.Text, fileStats.Color) = (Clock.Frame, what, color);

    void OnMoved()
    {
        work.Change(work.Now with { Film = history.Now });
        (undo.Interactable, redo.Interactable) = (history.CanUndo, history.CanRedo);
        if (toldIn != Clock.Frame) fileStats.Text = IsSaved ? "" : "not saved";
        if (!IsSaved) fileStats.Color = Theme.amber;
    }

    /// <summary>Offers what was not saved when the program ended.</summary>
    void OfferDraft()
    {
        if (drafts.Find(draft) is not { } left || Read(left.Work) is not { } its || Dialogger_Data.Parse(its.Film) is not { } film) return;
        string name = film.cutsceneName is { Length: > 0 } given ? $"\"{given}\"" : "Your cutscene", spare = SpareFile();
        string body = $"{name} was not saved. Otherwise it stays in the file \"{spare}\", and you begin a new cutscene.";
        Ask("Go on where you stopped?", body, () =>
        {
            Open(film, its.File, its.Number, "", its.Filed);
            work.MadeFrom = left.MadeFrom;
            work.Restore(work.Now, left.Changed);
            if (left.MadeFrom != null) LookForOthers();
        }, () =>
        {
            if (SetAside(its, spare) && IsSaved) drafts.Drop(draft);
        }, refuse: "No");
    }

    /// <summary>Earlier games wrote file, number and film into lines of their own.</summary>
    static FilmWork? Read(string draft)
    {
        if (!draft.StartsWith('{')) return draft.Split('\n', 3) is [var file, var number, var film] ? new(file, number, film) : null;
        try { return JsonConvert.DeserializeObject<FilmWork>(draft); }
        catch (JsonException) { return null; }
    }

    static string SpareFile() => FreeFile("unsaved");

    /// <summary>The name, with a number if there is such a file already.</summary>
    static string FreeFile(string name)
    {
        string free = name;
        for (int i = 2; Files.Has(free); i++) free = $"{name} {i}";
        return free;
    }

    bool SetAside(FilmWork its, string spare)
    {
        if (Files.Has(spare))                                      // by now, from another editor
        {
            spare = SpareFile();
            Tell($"It stays in the file \"{spare}\".");
        }
        var film = Dialogger_Data.Parse(its.Film)!;
        film.ID = its.Number == "" ? null : its.Number;
        bool isWritten = Files.Write(spare, Encoding.UTF8.GetBytes(film.Write()));
        if (!isWritten) Warn("The file could not be written.");
        return isWritten;
    }

    [Bindable]
    public void NewFilm()
    {
        Settle();
        AskToLose("Begin a new cutscene?", () => Open(new() { frames = [[]] }, "", ""));
    }

    /// <param name="file">The name of its file; nothing if it has none yet.</param>
    /// <param name="saved">What is saved of it, if that is something else.</param>
    /// <param name="filed">What its file holds, if there is one.</param>
    void Open(Dialogger_Data film, string file, string number, string? saved = null, string? filed = null)
    {
        BareJumps(film.frames!);
        CutFileName.Text = file == "" ? FreeFile(UsualFile) : file;
        (DBCutscenID.Text, film.ID) = (number, null);
        work?.Discard();
        (opened, lastSent) = (film.Write(), "");
        work = new(new(file, number, saved ?? opened, filed), drafts, draft);
        LoadJsonCustom(film);
    }

    /// <summary>Opens a film as the server has it.</summary>
    void OpenLive(Dialogger_Data film, string number)
    {
        var version = VersionOf(film);
        string name = CutFileName.Text;
        Open(film, "", number);                                    // the field may name another film
        (CutFileName.Text, work.MadeFrom) = (name, version);
    }

    /// <summary>The film as files, servers and the clipboard get it, with its number.</summary>
    string Written()
    {
        dData.ID = number == "" ? null : number;
        string text = dData.Write();
        dData.ID = null;
        return text;
    }

    /// <summary>Asks staff something. Nothing else is asked before they have answered; see <see cref="WhenAnswered"/>.</summary>
    public void Ask(string title, string body, Action yes, Action? no = null, string agree = "Yes", string refuse = "Cancel")
    {
        (saveMessage.Text, saveBody.Text, agreed, declined) = (title, body, yes, no);
        (saveYes.Text, saveNo.Text) = (agree, refuse);
        saveWindow.IsActive = freshAnswers.IsActive = true;
    }

    /// <summary>Does what would ask something else, or replace the film, once staff have answered what they read now.</summary>
    void WhenAnswered(Action act)
    {
        static IEnumerator<Wait> Later(Action act)
        {
            yield return Wait.Until(static () => !DialogGround.IsShown);
            act();
        }
        if (DialogGround.IsShown) Run(Later(act));
        else act();
    }

    [Bindable]
    public void SaveHitYes()
    {
        saveWindow.IsActive = false;
        agreed?.Invoke();
    }

    [Bindable]
    public void SaveHitNo()
    {
        saveWindow.IsActive = false;
        declined?.Invoke();
    }

    /// <summary>Asks before something is overwritten or lost.</summary>
    /// <param name="choice">"file" or "db", and "save" or "load", such as "file,save".</param>
    [Bindable]
    public void SaveWindowOpen(string choice)
    {
        Settle();
        switch (choice)
        {
            case "file,save": AskToSave(CutFileName.Text); break;
            case "db,save": AskToPublish(); break;
            case "file,load": AskToLose("Load from disk?", LoadJson); break;
            case "db,load": AskToLose("Load from database?", EditorLoadButton); break;
        }
    }

    void AskToSave(string file)
    {
        try
        {
            string replaced = WhatIsReplaced(file);
            Ask("Save to disk?", replaced, () =>
            {
                if (WhatIsReplaced(file) == replaced) SaveFile();
                else AskToSave(file);                              // another editor has written it meanwhile
            });
        }
        catch (ArgumentException) { Warn($"\"{file}\" is no name for a file."); }
    }

    /// <summary>Says whether a file is new, or what is lost with the present one.</summary>
    string WhatIsReplaced(string file)
    {
        if (!Files.Has(file)) return $"\"{file}\" will be a new file.";
        var there = Files.Read(file) is { } bytes ? Dialogger_Data.Parse(Encoding.UTF8.GetString(bytes)) : null;
        string held = there != null && VersionOf(there).Text == work.Now.Filed ? "an earlier state of this cutscene"
            : file == work.Now.File && work.Now.Filed != null ? "what another editor has saved there since"
            : there?.cutsceneName is { Length: > 0 } name ? $"\"{name}\"" : "another cutscene";
        return $"This will overwrite any existing local file with that name. \"{file}\" holds {held}.";
    }

    void AskToLose(string title, Action load)
    {
        if (IsSaved) load();
        else Ask(title, "You will lose any unsaved work.", load);
    }

    void SaveFile()
    {
        Log.Info("User saved the file!");
        Settle();
        if (!Files.Write(CutFileName.Text, Encoding.UTF8.GetBytes(Written()))) Warn("The file could not be written.");
        else
        {
            work.Change(work.Now with { File = CutFileName.Text, Filed = work.Now.Film });
            MarkSaved(work.Now, "saved to file");
        }
    }

    void LoadJson()
    {
        Log.Info("User loaded the file!");
        string name = CutFileName.Text;
        try
        {
            if (!Files.Has(name)) Warn($"There is no file \"{name}\".{LatestFiles()}");
            else if (Files.Read(name) is not { } bytes) Warn($"\"{name}\" cannot be read now. Another program may hold it.");
            else if (Dialogger_Data.Parse(Encoding.UTF8.GetString(bytes)) is not { } film) Warn($"\"{name}\" is no cutscene.");
            else
            {
                // Not the number of the former film, which would be overwritten.
                Open(film, name, film.ID ?? "", filed: VersionOf(film).Text);
                Log.Info("load successful");
                Tell("loaded from file");
            }
        }
        catch (ArgumentException) { Warn($"\"{name}\" is no name for a file."); }
    }

    /// <summary>Names the files to which somebody may want to return.</summary>
    static string LatestFiles()
    {
        var latest = Files.Names.OrderByDescending(Files.Written).Take(MostNamed).Select(static file => $"\"{file}\"").ToList();
        return latest.Count == 0 ? "" : $" Your latest: {string.Join(", ", latest)}";
    }

    void MarkSaved(FilmWork state, string how)
    {
        work.Confirm(state);
        OnMoved();
        if (IsSaved) Tell(how);
    }

    void EditorLoadButton()
    {
        Log.Info("User loaded from the database!");
        int id = 0;
        if (FieldValue.Read(DBCutscenID.Text, ref id)) LoadFromDB(id);
        else Warn("Type the number of a live film first.");
    }

    async void LoadFromDB(int id)
    {
        var (its, state) = (work, history.Now);
        Tell("loading ...");
        var answer = await StaffWeb.Send(LoadLive, ("id", $"{id}"));
        if (this.IsAlive()) WhenAnswered(Show);

        void Show()
        {
            if (its != work) return;
            Settle();
            if (!answer.IsDone) WarnOf("Not loaded", answer, () =>
            {
                if (its == work && history.Now == state) LoadFromDB(id);
            });
            else if (history.Now != state) Warn("Not loaded, because you have changed this film meanwhile.");
            else if (ReadLive(answer.Text) is not { } loaded) Warn($"The server has no cutscene {id}.");
            else
            {
                OpenLive(loaded, $"{id}");
                Tell($"loaded from dbid {id}");
            }
        }
    }

    /// <summary>Reads a film as servers send it to staff, encoded like a web page.</summary>
    /// <remarks>One that is not encoded may hold a "&amp;quot;", which would cut its speech in two.</remarks>
    static Dialogger_Data? ReadLive(string text) => Dialogger_Data.Parse(WebUtility.HtmlDecode(text)) ?? Dialogger_Data.Parse(text);
}
