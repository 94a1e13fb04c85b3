using Everglow.Engine.Platform;
using Everglow.Story;

namespace Everglow.Films;

// Steps back and forward, and copies of pages and of things.
public sealed partial class Dialogger_EditorManager
{
    /// <summary>What a page may be pasted without, by the setting that leaves it out.</summary>
    public static readonly (string Setting, string[] Commands)[] CopyTypes =
    [
        ("dl_copyObjects", ["Object"]), ("dl_copyAnims", ["Actor"]), ("dl_copyCamera", ["Camera"]), ("dl_copyText", ["Box"]),
        ("dl_copySound", ["Sound", "Music"]),
    ];

    readonly List<string>?[] copySlots = new List<string>?[4];
    /// <summary>The line of a thing that was copied.</summary>
    string propertyCopyText = "";

    [Bindable]
    public void LoadLastUndo()
    {
        Settle();
        history.Undo();
    }

    [Bindable]
    public void LoadLastRedo()
    {
        Settle();
        history.Redo();
    }

    /// <summary>Goes to a written state of the film, and to a page that is another one there.</summary>
    void Restore(string state)
    {
        var (before, film) = (dData, Dialogger_Data.Parse(state)!);
        if (film.frames![0].SequenceEqual(before.frames![0])) player.dData = film;
        else ResetScene(film);
        static IEnumerable<string> PageOf(Dialogger_Data film, int page) =>
            [.. film.frames!.ElementAtOrDefault(page) ?? [], .. IsJump(film.frames!, page + 1) ? film.frames![page + 1] : []];
        bool IsChanged(int page) => !PageOf(film, page).SequenceEqual(PageOf(before, page));
        Show(IsChanged(pageNum) ? pageNum : Enumerable.Range(0, film.frames.Count).FirstOrDefault(IsChanged, pageNum));
    }

    /// <summary>Whether a page with something on it was copied there.</summary>
    public bool HasCopy(int slot) => copySlots[slot] is [not "", ..];

    [Bindable]
    public void CopyToSlot(int slot)
    {
        if (IsSetup) return;
        Settle();
        copySlots[slot] = [.. Page, .. HasJump(pageNum) ? Pages[pageNum + 1] : []];
        Desktop.Clipboard = string.Join('\n', copySlots[slot]!);
        Refreshed.Raise();
    }

    /// <summary>Puts a copied page in place of the shown one, without the parts that are switched off.</summary>
    /// <remarks>Each page keeps its own label: answers lead to the first page of a name only.</remarks>
    [Bindable]
    public void PasteFromSlot(int slot)
    {
        if (!HasCopy(slot) || IsSetup) return;
        var without = CopyTypes.Where(static part => Store.GetInt(part.Setting) == 1)
            .SelectMany(static part => part.Commands).Select(static name => PageLines.Of(name)).ToList();
        var isLabel = PageLines.Of("Label");
        without.Add(isLabel);
        Rewrite(page =>
        {
            if (HasJump(pageNum)) Pages.RemoveAt(pageNum + 1);
            page.RemoveAll(line => !isLabel(line));
            page.AddRange(copySlots[slot]!.Where(line => !without.Exists(leavesOut => leavesOut(line))));
        });
    }

    /// <summary>Remembers how a thing stands there, for others of its kind and for other pages.</summary>
    public void Copy(IStaged thing) => propertyCopyText = thing.Line.ToString();

    public bool CanPaste(IStaged thing) => Dialogger_Command.Create(propertyCopyText).Command == thing.Line.Command;

    public void Paste(IStaged thing)
    {
        if (!CanPaste(thing)) return;
        var copied = Dialogger_Command.Create(propertyCopyText);
        Change(thing, thing == player.cam ? copied : copied.With(0, thing.Line.GetString(0)));
        if (!autoKeyEnabled && !IsKeyed(thing)) Keyframe_Object(thing);
    }
}
