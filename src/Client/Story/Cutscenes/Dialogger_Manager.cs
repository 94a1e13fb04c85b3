using Everglow.World;

namespace Everglow.Story;

/// <summary>
/// The stage of a cutscene: loads what the film needs, and shows any of its pages. The game and the editor use the same one.
/// </summary>
/// <remarks>In the game a <see cref="CutscenePlayer"/> gives it the player's screen.</remarks>
public sealed partial class Dialogger_Manager : Component
{
    const float FirstFade = 0.5f, LastFade = 2;
    const int MostTurns = 50;

    /// <summary>The camera and what it sees. It stands out of sight of the world, and not where the interface is.</summary>
    [Required] public SceneObject set = null!;
    /// <summary>Holds pictures and people; it moves and grows in place of the camera.</summary>
    [Required] public Dialogger_MovementTransform cam = null!;
    [Required] public CutsceneView view = null!;
    [Required] public Transform boxParent = null!;
    [Required] public CutsceneFader fader = null!;
    [Required] public CutsceneChoices choices = null!;
    /// <summary>Whether the log tells how the film goes on.</summary>
    public bool debugMessages;

    /// <summary>Whether staff work on the film. Then it never ends, and goes on by itself only as far as they want that.</summary>
    [CodeOnly] public bool editor { get; set; }
    /// <summary>In the editor: whether pages with a time turn, and whether answers lead on.</summary>
    [CodeOnly] public bool respectTimer { get; set; }
    /// <inheritdoc cref="respectTimer"/>
    [CodeOnly] public bool respectRedirects { get; set; }

    /// <summary>How many pages have been shown in this frame.</summary>
    int turns, turnedIn;
    /// <summary>Seconds until the page turns by itself. The player cannot turn it meanwhile.</summary>
    float? interruptTimer;
    bool hasEnded;
    /// <summary>Whether the film itself has led to the page, and not staff in the editor.</summary>
    bool isGoingOn;

    /// <summary>The film. The editor replaces it by others with the same cast.</summary>
    [CodeOnly] public Dialogger_Data dData { get; set; } = new();
    /// <summary>The present page; 0 while the film loads.</summary>
    public int pageNumber { get; private set; }

    /// <summary>Raised behind the last page, or when the film ends itself before.</summary>
    public Signal Ended { get; } = new();

    /// <summary>In the editor: whether somebody works on the page. Its time stands still then.</summary>
    [CodeOnly] public Func<bool> IsHeld { get; set; } = static () => false;
    /// <summary>Raised before a page with a time turns, and before an answer leads on.</summary>
    public Signal Turning { get; } = new();

    /// <summary>Whether pages may turn without anybody's press.</summary>
    public bool TurnsItself => !editor || respectTimer;

    /// <summary>Whether the animation of an actor holds the page until it is ready.</summary>
    [CodeOnly] public bool interrupt { get; set; }
    /// <summary>Whether the page waits for time, for an animation or for an answer.</summary>
    public bool IsWaiting => interrupt || interruptTimer != null || choices.optionsShown;

    /// <summary>Whether a press of the player turns the page now, and this is the box in which he reads that.</summary>
    public bool MayTurnAt(Dialogger_BoxController box) =>
        !editor && pageNumber > 0 && !IsWaiting && boxes.Values.LastOrDefault(static one => one.isVisible) == box;

    /// <summary>Whether the player can see a page again. He can also do so before he answers.</summary>
    public bool MayGoBack => !editor && pageNumber > 0 && !interrupt && interruptTimer == null && placeBefore >= 0;

    /// <summary>Whether marks are seen that help staff to place somebody.</summary>
    [CodeOnly]
    public bool ShowsGuides
    {
        get;
        set
        {
            field = value;
            foreach (var actor in actors.Values) actor.ShowGuides();
        }
    }

    List<List<string>> Pages => dData.frames!;
    /// <summary>Whether pages lead to each other without end. The rest of their lines would begin that again.</summary>
    bool IsInCircle => turnedIn == Clock.Frame && turns >= MostTurns;

    protected override void OnCreated() => set.Transform.SetParent(null, false);

    protected override void OnEnabled() => Hear(choices.Chosen, label =>
    {
        Turning.Raise();
        if (!editor || respectRedirects) GoTo(label);
    });

    /// <summary>Ends the film.</summary>
    public void Finish()
    {
        if (editor || hasEnded) return;
        hasEnded = true;
        Ended.Raise();
    }

    /// <summary>Shows a page. What it does not name stands as it did before.</summary>
    public void LoadPage(int index)
    {
        if (turnedIn != Clock.Frame) (turnedIn, turns) = (Clock.Frame, 0);
        if (++turns == MostTurns) Log.Warning($"cutscene {dData.ID} leads in a circle at page {index}");
        if (IsInCircle) return;
        Follow(index);
        placeBefore = FindPlaceBefore();
        // The editor comes from any page, and must see what the player sees who has come through all.
        if (editor || pageNumber == 0) Prepare(index);
        choices.HideOptions();
        (interruptTimer, interrupt) = (null, false);
        if (index == 1) fader.Open(FirstFade, IsBlack(LastLines([1])));
        pageNumber = index;
        RunCommands(Pages[index]);
        ResetAllActorSpeeds();
    }

    /// <summary>Lets animations go on that have waited for this page.</summary>
    void ResetAllActorSpeeds()
    {
        foreach (var actor in actors.Values)
        {
            if (actor.anim != null) actor.anim.Speed = 1;
            if (actor.anim2 != null) actor.anim2.Speed = 1;
        }
    }

    void RunCommands(List<string> doThis)
    {
        foreach (string line in doThis)
        {
            if (hasEnded || IsInCircle) break;
            try { RunCommand(Dialogger_Command.Create(line)); }
            catch (Exception error) { Log.Warning($"cutscene {dData.ID}, page {pageNumber}: '{line}' is left out: {error.Message}"); }
        }
    }

    /// <summary>Stands still, and without a sound, until a page is shown again.</summary>
    public void Rest()
    {
        if (pageNumber == 0) return;
        EndSoundsSince(0);
        KillSounds();
        Music.Stop();
        (pageNumber, interruptTimer, interrupt) = (0, null, false);
        foreach (var actor in actors.Values) actor.Object.IsActive = false;
    }

    /// <summary>Turns the page, unless that waits for time or for an answer. After the last one the film ends.</summary>
    public void NextPage()
    {
        if (pageNumber < 1 || IsWaiting) return;
        if (pageNumber + 1 < Pages.Count)
        {
            GoOnAt(pageNumber + 1);
            Trace($"Next page ({pageNumber}) loaded");
        }
        else
        {
            Trace("There is no next page. Page load canceled.");
            Finish();
        }
    }

    /// <summary>Shows the page again that the player saw before this one, on the way that the film has taken.</summary>
    public void PreviousPage()
    {
        if (!MayGoBack)
        {
            Trace("There is no previous page. Page load canceled.");
            return;
        }
        int page = way[placeBefore];
        EndSoundsSince(page);
        way.RemoveRange(placeBefore + 1, way.Count - placeBefore - 1);
        Prepare(page);
        LoadPage(page);
        Trace($"Previous page ({pageNumber}) loaded");
    }

    void Trace(string what)
    {
        if (debugMessages) Log.Info(what);
    }

    /// <summary>Goes on at the page with that label.</summary>
    void GoTo(string label)
    {
        int page = PageOf(label);
        Trace("Found a redirect. Going there.");
        if (page >= 0) GoOnAt(page);
        else Log.Warning($"cutscene {dData.ID} has no page '{label}'");
    }

    void GoOnAt(int page)
    {
        isGoingOn = true;
        LoadPage(page);
        isGoingOn = false;
    }

    static string? LabelOf(List<string> page) =>
        page.Find(static line => line.StartsWith("Label{", StringComparison.Ordinal)) is { } label
            ? Dialogger_Command.Create(label).GetString(0) : null;

    /// <summary>Lets the page turn by itself after some seconds.</summary>
    void ReadCommand_SetTimer(float seconds)
    {
        if (TurnsItself) interruptTimer = seconds;
    }

    protected override void OnUpdate()
    {
        if (interruptTimer == null || IsHeld()) return;
        if (interruptTimer > 0) interruptTimer -= Clock.Delta;
        else
        {
            Turning.Raise();
            (interruptTimer, interrupt) = (null, false);
            NextPage();
        }
    }

    protected override void OnDestroyed()
    {
        set.Destroy();
        foreach (var loader in loaders) loader.Dispose();
    }
}
