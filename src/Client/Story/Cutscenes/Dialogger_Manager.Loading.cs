using Everglow.Assets;
using Everglow.Audio;
using Everglow.Engine.Graphics;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Story;

// Everything that a cutscene shows is loaded before its first page.
public sealed partial class Dialogger_Manager
{
    /// <summary>After this time the cutscene begins without what is missing.</summary>
    const float LongestLoad = 10;

    readonly Dictionary<int, CutsceneActor> actors = [];
    readonly List<SFXPlayer> sounds = [];
    readonly List<IDisposable> loaders = [];
    readonly List<WebPicture> pictures = [];
    int missing;

    static string PictureURL => Main.BaseURL + "images/";

    /// <summary>Shows the loading picture until everything is there, and then the first page.</summary>
    IEnumerator<Wait> Open()
    {
        UILoader.LoadingProgressMsg = "Loading Cutscene Assets...";
        UIManager.ChangeState(Loader);
        for (float until = Clock.Unscaled + LongestLoad; missing > 0 && Clock.Unscaled < until;) yield return Wait.NextFrame;
        if (missing > 0) Log.Warning($"cutscene {id} begins without {missing} of its parts");
        if (UIManager.IsShown(Loader)) UIManager.Exit();
        // It stays for a moment once it was seen.
        for (float until = Clock.Unscaled + 2 * UILoader.LeastSeen; UIManager.IsShown(Loader) && Clock.Unscaled < until;) yield return Wait.NextFrame;
        AudioManager.MuteForCutsceneLoad = false;
        skip.Begin();
        LoadPage(1);
    }

    /// <param name="number">By which the pages name it.</param>
    /// <param name="link">Where it is; its meaning depends on the kind.</param>
    void Load(int number, string link, string kind)
    {
        missing++;
        bool hasNumber = int.TryParse(link.Split(',')[0], out int numbered);
        switch (kind)
        {
            case "bg": LoadPicture(number, link); break;
            case "player": Mount(number, (Entity.mainPlayer?.avt as HumanoidAvatar)?.CC?.Clone()); break;
            case "npc" when hasNumber: LoadPerson(number, numbered); break;
            case "npc": Fail($"NPC ID is not in correct format for instanceID:{number}"); break;
            case "music" when hasNumber: LoadMusic(number, numbered); break;
            case "music": Fail($"Soundtrack ID is not in correct format for instanceID:{number}"); break;
            case "actor" or "sfx" when link.Split(',') is [_, var name, ..]:
                if (hasNumber) LoadFromArchive(number, numbered, name, kind == "sfx");
                else Fail("BundleID could not be parsed");
                break;
            case "actor" or "sfx": Fail("Bundle string was not in the correct format. Please format them liks this: BUNDLE#,PREFAB_NAME"); break;
            default: Fail($"'{kind}' cannot be loaded"); break;
        }
    }

    void Fail(string why)
    {
        missing--;
        Log.Warning($"cutscene {id}: {why}");
    }

    void LoadPicture(int number, string link)
    {
        var picture = new WebPicture();
        pictures.Add(picture);
        picture.Load(PictureURL + link, found =>
        {
            if (found == null)
            {
                Fail($"the picture {link} is missing");
                return;
            }
            var shown = new SceneObject(link);
            // One pixel is one unit of the stage.
            shown.Add<SpriteRenderer>().Sprite = new(found.Texture, found.Area, found.Pivot, 1);
            Mount(number, shown, 1);
        });
    }

    void LoadPerson(int number, int npc)
    {
        var loader = new NPCLoader();
        loaders.Add(loader);
        loader.OnAssetLoaded += figure => Mount(number, figure);
        loader.LoadFailed += Fail;
        loader.LoadNPCByID(npc);
    }

    void LoadMusic(int key, int soundtrack)
    {
        if (Music.Instance is { } music) music.Load(key, soundtrack, _ => (missing, ownMusic) = (missing - 1, ownMusic ?? key), Fail);
        else missing--;
    }

    void LoadFromArchive(int number, int archive, string name, bool isSound)
    {
        var loader = new BundleLoader(archive);
        loaders.Add(loader);
        loader.onError = Fail;
        loader.onLoadComplete = () =>
        {
            if (loader.GetAsset<Template>(name)?.Instantiate() is not { } made) Fail($"Asset not found in bunlde. {archive} has no '{name}'");
            else if (!isSound) Mount(number, made);
            else
            {
                made.Transform.SetParent(Transform, false);
                if (made.GetBelow<SFXPlayer>(true) is { } player) sounds.Add(player);
                HearAsCutscene(made);
                missing--;
            }
        };
        loader.GetBundleDataAndLoad();
    }

    static void HearAsCutscene(SceneObject it)
    {
        var players = new List<SFXPlayer>();
        it.GetAllBelow(players, true);
        foreach (var player in players) player.InCutscene = true;
    }

    /// <summary>Puts something on the stage, where it waits out of sight for its first command.</summary>
    void Mount(int number, SceneObject? it, float size = CutsceneActor.FigureSize)
    {
        if (it == null)
        {
            Fail($"there is no figure for {number}");
            return;
        }
        missing--;
        HearAsCutscene(it);
        if (actors.Remove(number, out var former)) former.Object.Destroy();
        actors[number] = CutsceneActor.Mount(it, stage.Transform, size);
    }

    protected override void OnDestroyed()
    {
        foreach (var loader in loaders) loader.Dispose();
        foreach (var picture in pictures) picture.Clear();
    }
}
