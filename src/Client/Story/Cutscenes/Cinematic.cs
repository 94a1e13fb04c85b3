using Everglow.Assets;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Story;

/// <summary>Shows an animated film from an archive.</summary>
/// <remarks>The film itself says when it pauses and ends, see <see cref="UICutsceneManager"/>.</remarks>
public sealed class Cinematic : Component
{
    const string Loader = "Loader";

    static Cinematic? instance;
    /// <summary>The one that loads.</summary>
    [PerVisit] static CinematicData? coming;

    [Required] public CutsceneScreen screen = null!;
    [Required] public Transform stage = null!, bubbles = null!;
    /// <summary>Shown while the film waits for the player.</summary>
    [Required] public Button goOn = null!;
    [Required] public Dialogger_SkipButton skip = null!;

    AssetBundleLoader? archive;
    int id;

    internal static bool IsComing => coming != null;

    /// <summary>The one that plays, or null.</summary>
    public static Cinematic? Instance => instance.OrNull();

    /// <summary>Loads a film and shows it, unless something concerns the player more by then.</summary>
    public static async void Load(CinematicData data)
    {
        // The server may send it twice.
        if (coming?.ID == data.ID || Instance?.id == data.ID) return;
        coming = data;
        Entity.mainPlayer?.StopWalking();
        UILoader.LoadingProgressMsg = "Loading Cinematic: " + data.Name;
        UIManager.ChangeState(Loader);
        var loader = new AssetBundleLoader(data.Bundle);
        var film = await loader.LoadAsync() ? loader.getGameObject(data.PrefabName) : null;
        bool isWanted = coming == data;
        if (isWanted) Forget();
        if (film != null && isWanted && Game.Instance is { } game)
        {
            Cutscenes.End();
            Templates.Make("Prefab/Cinematic", game.Transform)?.Get<Cinematic>()?.Begin(film.Instantiate(), data.ID, loader);
            return;
        }
        loader.Dispose();
        string why = loader.Error ?? "its template is missing, or something else has begun";
        Log.Warning($"cinematic {data.ID} '{data.Name}' does not play: {why}");
        Cutscenes.DialogEnd.Raise(data.ID);
        if (film == null && isWanted) Cutscene.TellFailure();
    }

    /// <summary>Lets the one that loads not begin.</summary>
    public static void Forget()
    {
        if (coming == null) return;
        coming = null;
        if (UIManager.IsShown(Loader)) UIManager.Exit();
    }

    /// <param name="film">What was made from its template.</param>
    /// <param name="from">The archive that it needs.</param>
    public void Begin(SceneObject film, int number, AssetBundleLoader? from = null)
    {
        (instance, id, archive) = (this, number, from);
        screen.Take();
        film.Transform.SetParent(stage, false);
        Util.SetLayerRecursively(film, Layers.Find("Cutscene"));
        skip.SkipButtonSetup();
    }

    protected override void OnEnabled()
    {
        Hear(skip.Skipped, EndPressed);
        Hear(goOn.Clicked, Continue);
    }

    void Continue() => stage.Object.GetBelow<UICutsceneManager>()?.cutsceneResume();

    protected override void OnUpdate()
    {
        if (goOn.Object.IsActive && Cutscenes.GoOnPressed()) Continue();
    }

    public void EndPressed()
    {
        if (!screen.IsOwn) return;
        screen.Leave();
        QuestDeeds.Watch(id);
        Cutscenes.DialogEnd.Raise(id);
    }

    protected override void OnDestroyed() => archive?.Dispose();
}
