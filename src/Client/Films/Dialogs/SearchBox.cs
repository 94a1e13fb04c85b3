/*
 * Lists the names of an archive, lets the user filter and count them, and adds the result to the
 * cast. Open loads first and makes the box only when loading has completed, then Show takes over
 * the loader, which is disposed when the box is destroyed. The rows write their counts into one
 * dictionary, which Button_AddAll reads.
 */
using Everglow.Assets;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Films;

/// <summary>Everything in an archive, to be added to the film as often as wanted.</summary>
public sealed class SearchBox : Component
{
    [Required] public TextInput search = null!;
    [Required] public RowList list = null!;

    /// <summary>
    /// Kept by name and not by row, so a count survives when the filter hides its row.
    /// </summary>
    readonly Dictionary<string, int> counts = [];
    BundleLoader archive = null!;
    string[] names = [];
    string kind = "", number = "";

    static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;

    /// <summary>Loads an archive and lists what it has.</summary>
    /// <param name="kind">What is added: "actor" or "sfx".</param>
    public static void Open(int archive, string kind)
    {
        var loader = new BundleLoader(archive);
        loader.onError = error =>
        {
            Editor.Warn($"Archive {archive} cannot be loaded: {error}");
            loader.Dispose();
        };
        loader.onLoadComplete = () =>
        {
            // The editor may have gone while the archive was loading; without a box to own the
            // loader, it is disposed here.
            var made = Dialogger_EditorManager.Instance is { } editor ? Templates.Make("SearchBox", editor.Transform) : null;
            if (made?.Get<SearchBox>() is { } box) box.Show(loader, $"{archive}", kind);
            else loader.Dispose();
        };
        loader.GetBundleDataAndLoad();
    }

    void Show(BundleLoader loader, string number, string kind)
    {
        (archive, this.number, this.kind, names) = (loader, number, kind, loader.GetAssetNames());
        Hear(search.Changed, _ => List());
        List();
        search.Activate();
    }

    void List() => list.Show([.. names.Where(name => name.Contains(search.Text.Trim(), StringComparison.OrdinalIgnoreCase))],
        (row, name) => row.Get<SearchRow>()!.Show(name, counts));

    [Bindable]
    public void Button_AddAll()
    {
        Close();
        // Goes through all names, filtered out or not: a count of 2 for "cat" in archive 12 gives
        // "12,cat" twice, and a name without a count gives nothing.
        string[] links = [.. names.SelectMany(name => Enumerable.Repeat($"{number},{name}", counts.GetValueOrDefault(name)))];
        if (links.Length > 0) Editor.AddToCast(kind, links);
    }

    [Bindable] public void Close() => Object.Destroy();
    protected override void OnDestroyed() => archive.Dispose();
}
