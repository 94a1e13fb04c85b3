using Everglow.Assets;
using Everglow.Audio;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.World;

namespace Everglow.Story;

// Everything that a film shows is loaded before its first page.
public sealed partial class Dialogger_Manager
{
    /// <summary>After this time the film begins without what is missing.</summary>
    const float LongestLoad = 10;
    /// <summary>Who plays the hero where there is none.</summary>
    const int Double = 361;
    /// <summary>How many letters of a picture's address are its name.</summary>
    const int LongestName = 20;

    readonly SortedList<int, CutsceneActor> actors = [];
    /// <summary>The lists of sounds, by which films number them; null for those that are not there.</summary>
    readonly List<SFXPlayer?> sounds = [];
    readonly List<IDisposable> loaders = [];
    /// <summary>The lines that load something, until the first page has named them all.</summary>
    readonly List<Dialogger_Command> loads = [];
    int missing;

    /// <summary>Whether <see cref="Loaded"/> is still to come.</summary>
    public bool IsAssetLoadInProgress { get; private set; }
    /// <summary>Raised when everything is there, or does not come.</summary>
    public Signal Loaded { get; } = new();
    /// <summary>Raised with words about what could not be loaded.</summary>
    public Signal<string> LoadFailed { get; } = new();

    public IList<CutsceneActor> actorList => actors.Values;
    public IReadOnlyList<SFXPlayer?> sfxList => sounds;
    public CutsceneActor? GetActorFromID(int id) => actors.GetValueOrDefault(id);

    static string bgBaseURL => Main.BaseURL + "images/";

    /// <summary>Loads all that the first page of a film names.</summary>
    public void Load(Dialogger_Data film)
    {
        (dData, IsAssetLoadInProgress) = (film, true);
        // Answers must not take the keys from staff who type.
        choices.first.Enabled = !editor;
        RunCommands(Pages[0]);
        ProcessLoadCommands();
        Run(WaitForParts());
    }

    /// <summary>Asks for all archives at once. What comes from elsewhere does not wait for that.</summary>
    void ProcessLoadCommands()
    {
        missing = loads.Count;
        var inArchives = loads.FindAll(static line => line.GetString(2) is "actor" or "sfx");
        LoadAll(loads.Except(inArchives));
        var numbers = inArchives.Select(static line => int.TryParse(line.GetString(1).Split(',')[0], out int id) ? id : 0);
        // What is not known is missing for itself alone.
        AssetBundleDataLoader.Load([.. numbers.Where(static id => id > 0)], _ => LoadAll(inArchives), _ => LoadAll(inArchives));
    }

    void LoadAll(IEnumerable<Dialogger_Command> lines)
    {
        if (!this.IsAlive()) return;
        foreach (var line in lines)
        {
            try { ReadCommand_Load(line.GetInt(0), line.GetString(1), line.GetString(2)); }
            catch (Exception error) { Fail($"'{line}' does not load: {error.Message}"); }
        }
    }

    IEnumerator<Wait> WaitForParts()
    {
        float until = Clock.Unscaled + LongestLoad;
        do yield return Wait.NextFrame;
        while (missing > 0 && Clock.Unscaled < until);
        if (missing > 0) LoadFailed.Raise($"{missing} parts of the film are not there yet");
        IsAssetLoadInProgress = false;
        Loaded.Raise();
    }

    /// <param name="number">By which the pages name it.</param>
    /// <param name="link">Where it is; its meaning depends on the kind.</param>
    void ReadCommand_Load(int number, string link, string kind)
    {
        bool hasNumber = int.TryParse(link.Split(',')[0], out int numbered);
        switch (kind)
        {
            case "bg": LoadPicture(number, link); break;
            case "player" when (Entity.mainPlayer?.avt as HumanoidAvatar)?.CC is { } hero:
                BumperJumper(number, hero.Clone(), "Hero", kind); break;
            case "player": LoadPerson(number, Double, kind); break;
            case "npc" when hasNumber: LoadPerson(number, numbered, kind); break;
            case "npc": Fail($"NPC ID is not in correct format for instanceID:{number}"); break;
            case "music" when hasNumber: LoadMusic(number, numbered); break;
            case "music": Fail($"Soundtrack ID is not in correct format for instanceID:{number}"); break;
            case "actor" when link.Split(',') is [_, var name, ..]:
                LoadFromArchive(numbered, name, made => BumperJumper(number, made, name, kind)); break;
            case "sfx" when link.Split(',') is [_, var name, ..]:
                int list = sounds.Count;
                sounds.Add(null);
                LoadFromArchive(numbered, name, made => sounds[list] = AddSounds(made));
                break;
            case "actor" or "sfx":
                Fail("Bundle string was not in the correct format. Please format them liks this: BUNDLE#,PREFAB_NAME"); break;
            default: Fail($"'{kind}' cannot be loaded"); break;
        }
    }

    void Fail(string why)
    {
        missing--;
        LoadFailed.Raise(why);
    }

    void LoadPicture(int number, string link)
    {
        var shown = new SceneObject(link, set.Transform);
        var image = shown.Add<Dialogger_GetURLImage>();
        image.OnImageLoaded.Add(isThere =>
        {
            if (isThere) BumperJumper(number, shown, LimitString(link, LongestName) + "...", "bg");
            else Fail($"the picture {link} is missing");
        });
        image.GetImage(bgBaseURL + link);
    }

    static string LimitString(string input, int maxLength) => input.Length > maxLength ? input[..maxLength] : input;

    void LoadPerson(int number, int npc, string kind)
    {
        var loader = new NPCLoader();
        loaders.Add(loader);
        loader.OnAssetLoaded += figure => BumperJumper(number, figure, kind == "player" ? "Hero" : loader.Monster!.Name, kind);
        loader.LoadFailed += why => Fail($"NPC {npc} does not come: {why}");
        loader.LoadNPCByID(npc);
    }

    void LoadMusic(int key, int soundtrack)
    {
        if (Music.Instance is not { } music) missing--;
        else music.Load(key, soundtrack, _ => (missing, CutsceneSoundtrackID) = (missing - 1, CutsceneSoundtrackID ?? key), Fail);
    }

    void LoadFromArchive(int archive, string name, Action<SceneObject> use)
    {
        if (archive == 0)
        {
            Fail("BundleID could not be parsed");
            return;
        }
        var loader = new BundleLoader(archive);
        loaders.Add(loader);
        loader.onError = Fail;
        loader.onLoadComplete = () =>
        {
            if (loader.GetAsset<Template>(name)?.Instantiate() is { } made) use(made);
            else Fail($"Asset not found in bunlde. {archive} has no '{name}'");
        };
        loader.GetBundleDataAndLoad();
    }

    SFXPlayer? AddSounds(SceneObject it)
    {
        missing--;
        it.Transform.SetParent(set.Transform, false);
        HearAsCutscene(it);
        return it.GetBelow<SFXPlayer>(true);
    }

    static void HearAsCutscene(SceneObject it)
    {
        var players = new List<SFXPlayer>();
        it.GetAllBelow(players, true);
        foreach (var player in players) player.InCutscene = true;
    }

    /// <summary>Puts something on the stage, where it waits for the first page.</summary>
    void BumperJumper(int number, SceneObject? it, string name, string kind)
    {
        if (it == null)
        {
            Fail($"there is no figure for {number}");
            return;
        }
        missing--;
        HearAsCutscene(it);
        if (actors.Remove(number, out var former)) former.Object.DestroyNow();
        var actor = actors[number] = CutsceneActor.Mount(it, this, number, name, kind);
        // Whoever comes first, the same one stands in front.
        actor.Transform.Index = actors.IndexOfKey(number);
        if (pageNumber > 0) Stand(actor, LastLines(way));
    }
}
