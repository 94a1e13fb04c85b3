using Everglow.Audio;
using Everglow.Engine.Ui;
using Everglow.Input;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Story;

/// <summary>Plays one cutscene, page by page. However it ends, the player has the game back as it was.</summary>
public sealed partial class Dialogger_Manager : Component
{
    const string Loader = "Loader";
    const float FirstFade = 0.5f, LastFade = 2;
    const int MostTurns = 50;

    static Dialogger_Manager? instance;

    [Required] public CutsceneScreen screen = null!;
    /// <summary>Holds pictures and people; it moves and grows in place of the camera.</summary>
    [Required] public Dialogger_MovementTransform stage = null!;
    [Required] public Transform boxParent = null!;
    [Required] public Button NextFull = null!;
    [Required] public CutsceneFader fader = null!;
    [Required] public CutsceneChoices choices = null!;
    [Required] public Dialogger_SkipButton skip = null!;

    Dialogger_Data film = new();
    Action? afterwards;
    int id;
    /// <summary>How many pages have been shown in this frame.</summary>
    int turns, turnedIn;
    /// <summary>Seconds until the page turns by itself. The player cannot turn it meanwhile.</summary>
    float? pageTimer;
    bool isReplay, keepsMusic;
    /// <summary>The music that the map may keep: what has played last, or else what was loaded.</summary>
    int? ownMusic;

    /// <summary>The one that plays, or null.</summary>
    public static Dialogger_Manager? Instance => instance.OrNull();

    /// <summary>The present page; 0 while the cutscene loads.</summary>
    public int Page { get; private set; }

    List<List<string>> Pages => film.frames!;

    /// <param name="then">Called when it has ended, unless something else has begun then.</param>
    public void Begin(Dialogger_Data data, int number, bool replay, Action? then)
    {
        (instance, film, id, isReplay, afterwards) = (this, data, number, replay, then);
        screen.Take();
        AudioManager.MuteForCutsceneLoad = true;
        Music.Stop();
        fader.Cut(true);
        choices.Hide();
        skip.looks.Alpha = 0;
        RunPage(0);
        Run(Open());
    }

    protected override void OnEnabled()
    {
        Hear(NextFull.Clicked, NextPage);
        Hear(choices.Chosen, GoTo);
        Hear(skip.Skipped, EndPressed);
    }

    /// <summary>Ends the cutscene, and tells the server that it was watched.</summary>
    public void EndPressed()
    {
        if (!screen.IsOwn) return;
        if (Page == 0 && UIManager.IsShown(Loader)) UIManager.Exit();
        screen.Leave();
        ReturnMusic();
        QuestDeeds.Watch(id);
        Cutscenes.Ended.Raise(id);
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
        if (keepsMusic && !isReplay && ownMusic is { } own)
        {
            Music.Instance?.PlayTrack(own, false);
            return;
        }
        Music.Stop();
        Music.Clear();
        Area.currentArea?.EnableBGM();
    }

    public void LoadPage(int index)
    {
        if (turnedIn != Clock.Frame) (turnedIn, turns) = (Clock.Frame, 0);
        if (++turns == MostTurns) Log.Warning($"cutscene {id} leads in a circle at page {index}");
        if (turns >= MostTurns) return;
        if (index == 1) fader.FromBlack(FirstFade, true);
        choices.Hide();
        pageTimer = null;
        RunPage(index);
        foreach (var actor in actors.Values) actor.GoOn();
    }

    void RunPage(int index)
    {
        Page = index;
        foreach (string line in Pages[index])
        {
            if (!screen.IsOwn) break;
            try { RunCommand(Dialogger_Command.Create(line)); }
            catch (Exception error) { Log.Warning($"cutscene {id}, page {index}: '{line}' is left out: {error.Message}"); }
        }
    }

    /// <summary>Turns the page, unless that waits for time or for an answer. After the last one the cutscene ends.</summary>
    public void NextPage()
    {
        if (Page < 1 || pageTimer != null || choices.IsShown) return;
        if (Page + 1 < Pages.Count) LoadPage(Page + 1);
        else EndPressed();
    }

    /// <summary>Goes on at the page with that label.</summary>
    void GoTo(string label)
    {
        int page = Pages.FindIndex(lines => LabelOf(lines) == label);
        if (page >= 0) LoadPage(page);
        else Log.Warning($"cutscene {id} has no page '{label}'");
    }

    static string? LabelOf(List<string> page) =>
        page.Find(static line => line.StartsWith("Label{", StringComparison.Ordinal)) is { } label ? Dialogger_Command.Create(label).GetString(0) : null;

    protected override void OnUpdate()
    {
        if (pageTimer > 0) pageTimer -= Clock.Delta;
        else if (pageTimer != null)
        {
            pageTimer = null;
            NextPage();
        }
        else if (Page > 0 && !choices.IsShown && !UIManager.IsAnyShown && GameInput.Instance?.UISubmitGamepadPressedThisFrame() == true) NextPage();
    }
}
