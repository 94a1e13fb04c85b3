using Everglow.Audio;
using Everglow.Engine.Ui;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Story;

/// <summary>Plays a cutscene for the player, who turns its pages. However it ends, he has the game back as it was.</summary>
public sealed class CutscenePlayer : Component
{
    const string Loader = "Loader";

    static CutscenePlayer? instance;

    [Required] public CutsceneScreen screen = null!;
    [Required] public Dialogger_Manager film = null!;
    [Required] public Button NextFull = null!, back = null!;
    [Required] public Dialogger_SkipButton skip = null!;

    Action? afterwards;
    int CurrentDialogID;
    /// <summary>Whether the map gets its own music back afterwards, whatever the film says.</summary>
    bool ReplayMode;

    /// <summary>The one that plays, or null.</summary>
    public static CutscenePlayer? Instance => instance.OrNull();

    /// <summary>The present page; 0 while the cutscene loads.</summary>
    public int Page => film.pageNumber;

    /// <param name="then">Called when it has ended, unless something else has begun then.</param>
    public void StartCutscene(Dialogger_Data data, int number, bool replay, Action? then)
    {
        (instance, CurrentDialogID, ReplayMode, afterwards) = (this, number, replay, then);
        screen.Take();
        AudioManager.MuteForCutsceneLoad = true;
        Music.Stop();
        film.fader.Cut(true);
        film.choices.HideOptions();
        skip.looks.Alpha = 0;
        film.Load(data);
        if (screen.IsOwn) Run(LoadPageOneUponAssetLoadComplete());
    }

    protected override void OnEnabled()
    {
        Hear(NextFull.Clicked, film.NextPage);
        Hear(back.Clicked, film.PreviousPage);
        Hear(film.Ended, EndPressed);
        Hear(film.LoadFailed, why => Log.Warning($"cutscene {CurrentDialogID}: {why}"));
        Hear(skip.Skipped, EndPressed);
    }

    /// <summary>Shows the loading picture until everything is there, and then the first page.</summary>
    IEnumerator<Wait> LoadPageOneUponAssetLoadComplete()
    {
        UILoader.LoadingProgressMsg = "Loading Cutscene Assets...";
        UIManager.ChangeState(Loader);
        while (film.IsAssetLoadInProgress) yield return Wait.NextFrame;
        if (UIManager.IsShown(Loader)) UIManager.Exit();
        // It stays for a moment once it was seen.
        for (float until = Clock.Unscaled + 2 * UILoader.LeastSeen; UIManager.IsShown(Loader) && Clock.Unscaled < until;)
            yield return Wait.NextFrame;
        AudioManager.MuteForCutsceneLoad = false;
        skip.SkipButtonSetup();
        film.LoadPage(1);
    }

    /// <summary>Ends the cutscene, and tells the server that it was watched.</summary>
    public void EndPressed()
    {
        if (!screen.IsOwn) return;
        if (Page == 0 && UIManager.IsShown(Loader)) UIManager.Exit();
        screen.Leave();
        ReturnMusic();
        QuestDeeds.Watch(CurrentDialogID);
        Cutscenes.DialogEnd.Raise(CurrentDialogID);
        afterwards?.Invoke();
    }

    /// <summary>Ends it for something that concerns the player more.</summary>
    public void Cancel()
    {
        afterwards = null;
        EndPressed();
    }

    void ReturnMusic()
    {
        if (film is { IsAreaMusicOverride: true, CutsceneSoundtrackID: { } own } && !ReplayMode)
        {
            Music.Instance?.PlayTrack(own, false);
            return;
        }
        Music.Stop();
        Music.Clear();
        Area.currentArea?.EnableBGM();
    }

    protected override void OnUpdate()
    {
        if (Page > 0 && !film.IsWaiting && Cutscenes.GoOnPressed()) film.NextPage();
        back.Object.IsActive = film.MayGoBack;
        if (back.Object.IsActive && Cutscenes.GoBackPressed()) film.PreviousPage();
    }
}
