using System.Text;
using Everglow.Editing;
using Everglow.Story;

namespace Everglow.Films;

// Publishing a film, and what to do when the server has another version of it by then.
public sealed partial class Dialogger_EditorManager
{
    const string LoadLive = "tweak/DialoggerLoad";

    /// <summary>The film as it was opened. A file does not tell which published version it was made from.</summary>
    string opened = "";
    /// <summary>What was last sent to be published. The server may have taken it although its answer never came.</summary>
    string lastSent = "";
    /// <summary>Counts the presses of "Publish", of which only the last one leads to a question.</summary>
    int presses;

    /// <summary>What the server may have of this film without anybody else's work in it.</summary>
    string[] Known => [work.Now.Film, work.MadeFrom?.Text ?? opened, lastSent];

    static StoredVersion VersionOf(Dialogger_Data film)
    {
        film.ID = null;
        return new(film.Write(), film.cutsceneName ?? "", DateTime.Now);
    }

    /// <summary>Tells this film from the one that the server has by now, also if both have the same name.</summary>
    string CompareWith(StoredVersion theirs)
    {
        var live = Dialogger_Data.Parse(theirs.Text)!.frames!;
        BareJumps(live);
        static IEnumerable<string> Page(List<List<string>> film, int page) => film.ElementAtOrDefault(page) ?? [];
        var others = Enumerable.Range(0, Math.Max(Pages.Count, live.Count)).Where(i => !Page(Pages, i).SequenceEqual(Page(live, i)))
            .Select(static i => i == 0 ? "Setup" : $"{i}").ToList();
        string named = string.Join(", ", others.Take(MostNamed)) + (others.Count > MostNamed ? " ..." : "");
        return work.Compare(dData.cutsceneName ?? "", theirs) + (named == "" ? "" : $"\n\nPages that differ: {named}");
    }

    /// <summary>Asks which film to go on with, if somebody has published another version since this one was left.</summary>
    async void LookForOthers()
    {
        var (its, madeFrom) = (work, work.MadeFrom);
        var answer = await StaffWeb.Send(LoadLive, ("id", number));
        if (this.IsAlive()) WhenAnswered(() =>
        {
            if (its != work || its.IsSending || its.MadeFrom != madeFrom || FilmIn(answer) is not { } live) return;
            var theirs = VersionOf(live);
            if (!Known.Contains(theirs.Text)) AskToTakeOver(live, theirs);
        });
    }

    void AskToTakeOver(Dialogger_Data live, StoredVersion theirs)
    {
        Settle();
        string spare = SpareFile();
        Ask("Go on with the published version?", $"""
            Somebody has published another one. Yours would stay in the file "{spare}".

            {CompareWith(theirs)}
            """, () =>
        {
            if (SetAside(work.Now, spare)) OpenLive(live, number);
        });
    }

    /// <summary>Asks once it is known which film is replaced: a number from a file of another server may be a stranger's here.</summary>
    async void AskToPublish()
    {
        var (its, id, press) = (work, DBCutscenID.Text, ++presses);
        StaffWeb.Answer answer = default;
        if (id != "")
        {
            Tell("looking at the live film ...");
            answer = await StaffWeb.Send(LoadLive, ("id", id));
            if (!this.IsAlive() || its != work || press != presses) return;
        }
        AskToPublish(id, answer);
    }

    /// <param name="answer">What the server has said about the number.</param>
    void AskToPublish(string id, StaffWeb.Answer answer)
    {
        var its = work;
        toldIn = -1;                                               // without a login the answer comes at once
        OnMoved();
        WhenAnswered(() =>
        {
            if (its == work && id == DBCutscenID.Text) AskAbout(id, answer);
        });
    }

    void AskAbout(string id, StaffWeb.Answer answer)
    {
        Settle();
        var live = FilmIn(answer);
        var theirs = live == null ? null : VersionOf(live);
        bool isThisFilm = id == number && (work.MadeFrom != null || live?.cutsceneName == dData.cutsceneName);
        if (isThisFilm && theirs != null && !Known.Contains(theirs.Text))
            Ask("Which version shall be live?", $"""
                The server has another version than the one that you began with.

                {CompareWith(theirs)}
                """, () => SaveJson(theirs.Text), () => AskToTakeOver(live!, theirs), "Mine", "The server's");
        else
            Ask("Save to database?", "This will overwrite the live cutscene on the database." + WhatIsReplaced(id, answer, live),
                () => SaveJson(theirs?.Text));
    }

    string WhatIsReplaced(string id, StaffWeb.Answer answer, Dialogger_Data? live)
    {
        if (id == "" || answer.WantsLogin) return "";              // without it, nothing can be published either
        if (!answer.IsDone) return $" About {id} the server says: {Why(answer)}";
        if (live == null) return $" It has no {id}{(id == number && work.MadeFrom != null ? " any more" : " yet")}.";
        string there = $" There, {id} is {Named(live)}";
        if (live.cutsceneName == dData.cutsceneName) return $"{there}.";
        return $"{there}, and this is {Named(dData)}. Without a number, it will be a new one.";
    }

    static string Named(Dialogger_Data film) =>
        film.cutsceneName is { Length: > 0 } name ? $"\"{Util.PlainTitle(name)}\"" : "a cutscene without a name";

    /// <param name="told">The live film that staff have agreed to replace; null if they have seen none.</param>
    void SaveJson(string? told)
    {
        Log.Info("User saved to the database!");
        if (work.IsSending)                                        // a new film would get two numbers
        {
            Warn("The film is still being saved. Publish it again afterwards.");
            return;
        }
        Settle();
        SaveToDB(Written(), told);
    }

    async void SaveToDB(string json, string? told)
    {
        var (its, sent, id) = (work, work.Now, DBCutscenID.Text);
        Tell("saving ...");
        if (id != "")
        {
            // A colleague may have published while staff read the question.
            string?[] known = id == number ? [told, .. Known] : [told];
            var there = await its.Send(StaffWeb.Send(LoadLive, ("id", id)));
            bool isOther = FilmIn(there) is { } live && !known.Contains(VersionOf(live).Text);
            if (isOther || there.IsMissing || told != null && !there.IsDone)
            {
                if (!this.IsAlive() || its != work) return;
                if (isOther) AskToPublish(id, there);
                else WarnOf("Not saved", there, PublishAgain);
                return;
            }
        }
        if (its == work) lastSent = sent.Film;
        json = json.Replace("<", "&lt;").Replace(">", "&gt;");
        var answer = await its.Send(StaffWeb.Send("tweak/DialoggerSave", ("id", id), ("json", json)));
        // Whatever else comes back is an error, also when the server calls it an answer.
        bool isDone = int.TryParse(answer.Text, out int given) && given > 0 && answer.IsDone;
        if (isDone && sent.Number == "") NumberFile(its.Now.File, $"{given}");
        if (!this.IsAlive() || its != work) return;                // staff have gone on to another film
        if (!isDone) WarnOf("Not saved", answer, PublishAgain);
        else
        {
            Log.Info($"SaveDBReturned: {given}");
            DBCutscenID.Text = setupID.Text = $"{given}";
            work.Change(work.Now with { Number = $"{given}" });
            work.MadeFrom = new(sent.Film, dData.cutsceneName ?? "", DateTime.Now);
            MarkSaved(work.Now with { Film = sent.Film }, $"saved to db as {given}");
        }

        void PublishAgain()
        {
            if (its == work) SaveJson(told);
        }
    }

    /// <param name="then">What follows once staff have signed in, if that was missing.</param>
    void WarnOf(string what, StaffWeb.Answer answer, Action? then = null)
    {
        Warn($"{what}: {Why(answer)}");
        if (answer.WantsLogin) WhenAnswered(() => SignIn(then));
    }

    static string Why(StaffWeb.Answer answer)
    {
        string why = answer.Report == "" ? "The server does not say why." : answer.Report;
        return why.Length > 200 ? why[..200] + " ..." : why;
    }

    /// <summary>Tells the file of the film its first number. Opened later, it would be published as another film otherwise.</summary>
    void NumberFile(string file, string number)
    {
        if (file == "" || Files.Read(file) is not { } bytes) return;
        if (Dialogger_Data.Parse(Encoding.UTF8.GetString(bytes)) is not { ID: null or "" } film) return;
        film.ID = number;
        if (!Files.Write(file, Encoding.UTF8.GetBytes(film.Write()))) Warn($"The file \"{file}\" could not be written.");
    }

    static Dialogger_Data? FilmIn(StaffWeb.Answer answer) => answer.IsDone ? ReadLive(answer.Text) : null;
}
