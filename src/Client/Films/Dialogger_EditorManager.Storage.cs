using System.Net;
using System.Text;
using Everglow.Editing;
using Everglow.Engine.Platform;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Story;

namespace Everglow.Films;

// Where films are kept: in files, on the server, and until then in a draft.
public sealed partial class Dialogger_EditorManager
{
    const string UsualFile = "cutscene";

    /// <summary>What is not saved yet: the name of its file, its number, and the film, each in a line of its own.</summary>
    static readonly Drafts drafts = new("film");
    static readonly Color quiet = Color.Parse("#9197A1"), amber = Color.Parse("#E0B04A");

    /// <summary>What was last done with the film, and whether it is saved.</summary>
    [Required] public TextLabel fileStats = null!;
    [Required] public TextInput CutFileName = null!, DBCutscenID = null!;
    [Required] public Button undo = null!, redo = null!;
    [Required] public SceneObject saveWindow = null!;
    [Required] public TextLabel saveMessage = null!, saveBody = null!;

    /// <summary>The film as it was last saved or opened.</summary>
    string saved = "";
    /// <summary>The number under which the server knows the film. Steps back and forward leave it alone.</summary>
    string number = "";
    /// <summary>How many films were opened, by which late answers know whether theirs is still there.</summary>
    int opened;
    int toldIn = -1;
    bool hasDraft, isPublishing;
    Action? agreed, declined;
    /// <summary>The file that holds the film, or an earlier state of it.</summary>
    string file = "";

    static FileFolder Files => Desktop.Files.Folder("cutscenes");

    bool IsSaved => history.Now == saved;

    /// <summary>Tells staff something, until the film changes.</summary>
    public void Tell(string what) => Tell(what, IsSaved ? quiet : amber);

    /// <summary>Tells what could not be done.</summary>
    public void Warn(string what)
    {
        Log.Warning($"cutscene editor: {what}");
        Tell(what, amber);
    }

    void Tell(string what, Color color) => (toldIn, fileStats.Text, fileStats.Color) = (Clock.Frame, what, color);

    void OnMoved()
    {
        (undo.Interactable, redo.Interactable) = (history.CanUndo, history.CanRedo);
        if (toldIn != Clock.Frame) fileStats.Text = IsSaved ? "" : "not saved";
        if (!IsSaved) fileStats.Color = amber;
        if (!IsSaved) drafts.Keep(0, $"{file}\n{DBCutscenID.Text}\n{history.Now}");
        else if (hasDraft) drafts.Drop(0);
        hasDraft = !IsSaved;
    }

    /// <summary>Offers what was not saved when the program ended.</summary>
    void OfferDraft()
    {
        if (drafts.Find(0)?.Split('\n', 3) is not [var file, var number, var state] || Dialogger_Data.Parse(state) is not { } film) return;
        string name = film.cutsceneName is { Length: > 0 } given ? $"\"{given}\"" : "Your cutscene";
        string spare = "unsaved";
        for (int i = 2; Files.Has(spare); i++) spare = $"unsaved {i}";
        string body = $"{name} was not saved. Otherwise it stays in the file \"{spare}\", and you begin a new cutscene.";
        Ask("Go on where you stopped?", body, () =>
        {
            Open(film, file, number);
            saved = "";
            OnMoved();
        }, () =>
        {
            film.ID = number == "" ? null : number;
            if (!Files.Write(spare, Encoding.UTF8.GetBytes(film.Write()))) Warn("The file could not be written.");
            else if (IsSaved) drafts.Drop(0);
        });
    }

    [Bindable]
    public void NewFilm()
    {
        Settle();
        AskToLose("Begin a new cutscene?", () => Open(new() { frames = [[]] }, "", ""));
    }

    /// <param name="file">The name of its file; nothing if it has none yet.</param>
    void Open(Dialogger_Data film, string file, string number)
    {
        CutFileName.Text = file == "" ? UsualFile : file;
        (this.file, DBCutscenID.Text, this.number, film.ID) = (file, number, number, null);
        LoadJsonCustom(film);
    }

    /// <summary>The film as files, servers and the clipboard get it, with its number.</summary>
    string Written()
    {
        dData.ID = number == "" ? null : number;
        string text = dData.Write();
        dData.ID = null;
        return text;
    }

    public void Ask(string title, string body, Action yes, Action? no = null)
    {
        (saveMessage.Text, saveBody.Text, agreed, declined) = (title, body, yes, no);
        saveWindow.IsActive = true;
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
            case "file,save": Ask("Save to disk?", "This will overwrite any existing local file with that name.", SaveFile); break;
            case "db,save":
                Ask("Save to database?", "This will overwrite the live cutscene on the database." + OtherNumber(), SaveJson);
                break;
            case "file,load": AskToLose("Load from disk?", LoadJson); break;
            case "db,load": AskToLose("Load from database?", EditorLoadButton); break;
        }
    }

    /// <summary>Warns of the number of another film, which was typed to open that one, say.</summary>
    string OtherNumber() =>
        DBCutscenID.Text == "" || DBCutscenID.Text == number ? "" : $" {DBCutscenID.Text} is not the number of this film.";

    void AskToLose(string title, Action load)
    {
        if (IsSaved) load();
        else Ask(title, "You will lose any unsaved work.", load);
    }

    void SaveFile()
    {
        Settle();
        try
        {
            if (!Files.Write(CutFileName.Text, Encoding.UTF8.GetBytes(Written()))) Warn("The file could not be written.");
            else
            {
                file = CutFileName.Text;
                MarkSaved(history.Now, "saved to file");
            }
        }
        catch (ArgumentException) { Warn($"\"{CutFileName.Text}\" is no name for a file."); }
    }

    void LoadJson()
    {
        string name = CutFileName.Text;
        try
        {
            if (Files.Read(name) is not { } bytes) Warn($"There is no file \"{name}\".");
            else if (Dialogger_Data.Parse(Encoding.UTF8.GetString(bytes)) is not { } film) Warn($"\"{name}\" is no cutscene.");
            else
            {
                Open(film, name, film.ID ?? "");           // not the number of the former film, which would be overwritten
                Tell("loaded from file");
            }
        }
        catch (ArgumentException) { Warn($"\"{name}\" is no name for a file."); }
    }

    void MarkSaved(string state, string how)
    {
        saved = state;
        OnMoved();
        if (IsSaved) Tell(how);
    }

    void SaveJson()
    {
        if (isPublishing)                                          // a new film would get two numbers
        {
            Warn("The film is still being saved. Publish it again afterwards.");
            return;
        }
        Settle();
        _ = SaveToDB(Written());
    }

    async Task SaveToDB(string json)
    {
        var (film, state) = (opened, history.Now);
        Tell("saving ...");
        isPublishing = true;
        json = json.Replace("<", "&lt;").Replace(">", "&gt;");
        var answer = await StaffWeb.Send("tweak/DialoggerSave", ("id", DBCutscenID.Text), ("json", json));
        isPublishing = false;
        if (!this.IsAlive() || film != opened) return;             // staff have gone on to another film
        // Whatever else comes back is an error, also when the server calls it an answer.
        if (!answer.IsDone || !int.TryParse(answer.Text, out int given) || given < 1) WarnOf("Not saved", answer.Report);
        else
        {
            bool isFirst = number == "";
            DBCutscenID.Text = setupID.Text = number = $"{given}";
            if (isFirst) NumberFile();
            MarkSaved(state, $"saved to db as {given}");
        }
    }

    void WarnOf(string what, string why)
    {
        if (why == "") why = "The server does not say why.";
        Warn($"{what}: {(why.Length > 200 ? why[..200] + " ..." : why)}");
        if (!StaffWeb.HasLogin) LoginData();
    }

    /// <summary>Tells the file of the film its first number. Opened later, it would be published as another film otherwise.</summary>
    void NumberFile()
    {
        if (file == "" || Files.Read(file) is not { } bytes) return;
        if (Dialogger_Data.Parse(Encoding.UTF8.GetString(bytes)) is not { ID: null or "" } film) return;
        film.ID = number;
        if (!Files.Write(file, Encoding.UTF8.GetBytes(film.Write()))) Warn($"The file \"{file}\" could not be written.");
    }

    void EditorLoadButton()
    {
        int id = 0;
        if (FieldValue.Read(DBCutscenID.Text, ref id)) _ = LoadFromDB(id);
        else Warn("Type the number of a live film first.");
    }

    async Task LoadFromDB(int id)
    {
        var (film, state) = (opened, history.Now);
        Tell("loading ...");
        var answer = await StaffWeb.Send("tweak/DialoggerLoad", ("id", $"{id}"));
        if (!this.IsAlive() || film != opened) return;
        Settle();
        if (!answer.IsDone) WarnOf("Not loaded", answer.Report);
        else if (history.Now != state) Warn("Not loaded, because you have changed this film meanwhile.");
        else if (Dialogger_Data.Parse(Decode(answer.Text)) is not { } loaded) Warn($"The server has no cutscene {id}.");
        else
        {
            Open(loaded, CutFileName.Text, $"{id}");
            file = "";                                             // the field may name another film
            Tell($"loaded from dbid {id}");
        }
    }

    /// <summary>Some servers encode the whole text once more.</summary>
    static string Decode(string text) =>
        text.TrimStart().StartsWith("{&quot;", StringComparison.Ordinal) ? WebUtility.HtmlDecode(text) : text;
}
