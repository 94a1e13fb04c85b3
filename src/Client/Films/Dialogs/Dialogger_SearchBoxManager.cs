using Everglow.Assets;
using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Films;

/// <summary>Everything in an archive, to be added to the film as often as wanted. There is one at a time.</summary>
public sealed class Dialogger_SearchBoxManager : Component
{
    static Dialogger_SearchBoxManager? current;

    [Required] public TextInput search = null!;
    [Required] public RowList list = null!;
    /// <summary>Shown until the archive has come.</summary>
    [Required] public SceneObject loading = null!;

    readonly Dictionary<string, int> counts = [];
    BundleLoader archive = null!;
    string[] nameList = [];
    string bundleName = "", type = "";

    /// <param name="loader">Loads the archive, which stays there as long as this is open.</param>
    /// <param name="bundleName">The number of the archive.</param>
    /// <param name="type">What is added: "actor" or "sfx".</param>
    public void Boot(BundleLoader loader, string bundleName, string type)
    {
        current.OrNull()?.CloseClicked();
        current = this;
        (archive, this.bundleName, this.type) = (loader, bundleName, type);
        Hear(search.Changed, ShowFiltered);
        search.Activate();
        loader.onLoadComplete = () =>
        {
            loading.IsActive = false;
            nameList = loader.GetAssetNames();
            ShowFiltered(search.Text);
        };
        loader.GetBundleDataAndLoad();
    }

    void ShowFiltered(string filter) =>
        list.Show([.. nameList.Where(name => name.Contains(filter.Trim(), StringComparison.OrdinalIgnoreCase))],
            (row, name) => row.Get<Dialogger_PrefabButton>()!.Show(name, counts));

    [Bindable]
    public void Button_AddAll()
    {
        CloseClicked();
        string[] links = [.. nameList.SelectMany(name => Enumerable.Repeat($"{bundleName},{name}", counts.GetValueOrDefault(name)))];
        if (links.Length > 0) Dialogger_EditorManager.Instance!.AddToCast(type, links);
    }

    [Bindable] public void CloseClicked() => Object.Destroy();
    protected override void OnDestroyed() => archive.Dispose();
}
