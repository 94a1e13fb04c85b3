using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Ui;

/// <summary>Covers the screen while something loads, and offers to cancel when it takes long.</summary>
public sealed class UILoader : Component
{
    public static Signal<float> ProgressUpdate { get; } = new();
    /// <summary>Raised when the player cancels the loading, and when that leads out of the game.</summary>
    public static Signal GivenUp { get; } = new();
    public static Signal LeavingGame { get; } = new();
    public static Func<bool> IsInGame { get; set; } = static () => false;
    public static string LoadingProgressMsg = "";
    public static int lastTip = -1;
    public static float backButtonTimeout = 3;
    /// <summary>The delay before the loader is shown, and how long it then stays at least, so that it does not flicker.</summary>
    public const float Patience = 0.3f, LeastSeen = 0.6f;

    /// <summary>In less time than this between two places a player can do nothing, so that he still waits.</summary>
    const float Breath = 1.5f;
    /// <summary>Whoever is brought on and on, through more places than this, waits until it is over, or goes back.</summary>
    const int MostPlaces = 4;

    static float waitsSince, lastMoved;
    static int places;
    static UILoader? instance;
    /// <summary>Whether the player is in the game but in no map.</summary>
    static bool isStranded;

    public static UILoader? Instance => instance.OrNull();
    /// <summary>Whether there is a loader that is not visible yet.</summary>
    public static bool IsComing => Instance is { IsRunning: true, IsSeen: false, ShowsGround: false };

    [Required] public TextLabel LoadingStatusTextBox = null!;
    public TextLabel? tipText;
    public List<string> tips = [];
    public List<string> desktopTips = [];
    public List<string> mobileTips = [];
    [Required] public Slider slider = null!;
    [Required] public SceneObject resetButton = null!;
    [Required] public TextLabel errorText = null!;
    /// <summary>The background that all screens before the game share.</summary>
    [Required] public CanvasGroup ground = null!;
    /// <summary>Everything in front of it.</summary>
    [Required] public CanvasGroup looks = null!;

    Routine? wayBack, leaving;
    float seenAt;

    static float Now => Host.Current.Clock.Unscaled;
    /// <summary>Whether the player has long been brought from place to place without a chance to do anything.</summary>
    public static bool IsDriven => places > MostPlaces && IsInGame() && Now - waitsSince >= backButtonTimeout;

    /// <summary>Whether it is visible; before that it only blocks the pointer.</summary>
    public bool IsSeen => looks.Alpha > 0;
    bool ShowsGround => ground.Alpha > 0;

    public static void SetSliderValue(float value)
    {
        if (Instance is { } loader) loader.slider.Value = value;
    }

    protected override void OnCreated()
    {
        instance = this;
        looks.Alpha = 0;
    }

    static void Move()
    {
        // The screens before the game are no places of it.
        if (!IsInGame() || Now - lastMoved is < 0 or > Breath) (waitsSince, places) = (Now, 0);
        places++;
        lastMoved = Now;
    }

    /// <summary>The player walks to the next place himself, so that nobody drives him.</summary>
    public static void GoOnFoot() => lastMoved = float.MinValue;

    /// <summary>The player has come to another place, perhaps without a loader.</summary>
    public static void Arrive()
    {
        if (!UIManager.IsShown("Loader")) Move();
        if (IsDriven) UIManager.ChangeState("Loader");
    }

    protected override void OnEnabled()
    {
        Move();
        this.OnCancel(static () => { }, inFront: true);         // what lies behind it is not seen
        LoadingStatusTextBox.Text = LoadingProgressMsg;
        ShowTip();
        ShowBar(true);
        // Between two screens before the game the background stays while the next one loads.
        ground.Alpha = Curtain.IsShut && !IsInGame() ? 1 : 0;
        if (ShowsGround) Curtain.Blend();
        Hear(ProgressUpdate, onProgress);
        Run(Appear());
        wayBack = Run(OfferWayBack());
    }

    IEnumerator<Wait> Appear()
    {
        if (!IsDriven) yield return Wait.RealSeconds(Patience);
        Curtain.Draw(blends: ShowsGround && !Curtain.IsDrawn);
        (looks.Alpha, ground.Alpha, seenAt) = (1, 1, Clock.Unscaled);
    }

    /// <summary>Keeps it open for something else that loads.</summary>
    public void Stay()
    {
        leaving?.Stop();
        leaving = null;
        places++;
        ShowBar(true);
        wayBack?.Stop();
        wayBack = Run(OfferWayBack());
    }

    /// <summary>Closes it: at once if it is not visible yet, else after it was visible long enough to be read.</summary>
    public void Leave(Action exit)
    {
        if (IsSeen || IsDriven)
        {
            leaving ??= Run(LeaveSeen(exit));
            return;
        }
        if (ShowsGround) Curtain.Draw(blends: !Curtain.IsDrawn);
        exit();
    }

    IEnumerator<Wait> LeaveSeen(Action exit)
    {
        float calm = IsDriven ? Now + Breath : 0;
        while (Now - seenAt < LeastSeen || Now < calm) yield return Wait.NextFrame;
        Curtain.Draw(Curtain.Slow);
        exit();
    }

    IEnumerator<Wait> OfferWayBack()
    {
        float waited = places > MostPlaces ? Now - waitsSince : 0;
        if (waited < backButtonTimeout) yield return Wait.Seconds(backButtonTimeout - waited);
        resetButton.IsActive = true;
    }

    protected override void OnStart()
    {
        // In the game, who is typing a line goes on behind it.
        if (!UiEvents.IsSelecting && !(IsInGame() && TextInput.Active != null)) UiEvents.Selected = null;
        LoadingStatusTextBox.Text = LoadingProgressMsg;
    }

    void ShowBar(bool on)
    {
        slider.Object.IsActive = on;
        if (!on) return;
        resetButton.IsActive = false;
        errorText.Object.IsActive = false;
    }

    void ShowTip()
    {
        if (tipText == null) return;
        List<string> pool = [.. tips, .. Platform.IsMobile ? mobileTips : Platform.IsDesktop ? desktopTips : []];
        tipText.Object.IsActive = pool.Count > 0;
        if (pool.Count == 0) return;
        int index = Random.Shared.Next(pool.Count);
        if (index == lastTip && pool.Count > 1) index = (index + 1) % pool.Count;
        lastTip = index;
        tipText.Text = pool[index];
    }

    protected override void OnUpdate() => LoadingStatusTextBox.Text = LoadingProgressMsg;

    public void onProgress(float value)
    {
        if (!float.IsFinite(value))
        {
            Log.Info("Bad value sent in progress Update");
            return;
        }
        slider.Value = value;
        LoadingStatusTextBox.Text = LoadingProgressMsg;
    }

    /// <summary>Replaces it by an error message; closing that leads out of the game.</summary>
    public void ErrorOut(string message)
    {
        Log.Info("ErrorOut Called");
        resetButton.IsActive = true;
        LoadingStatusTextBox.Object.IsActive = false;
        isStranded = IsInGame();
        UIMessageBox.ShowError(message, onOkay: static () =>
        {
            if (isStranded) LeavingGame.Raise();
        });
        errorText.Text = message;
        errorText.Object.IsActive = true;
    }

    /// <summary>The player has got in after all: closing the error message does not lead out of the game any more.</summary>
    public static void CallOff() => isStranded = false;

    [Bindable]
    public void ResetButtonPressed()
    {
        resetButton.IsActive = false;
        errorText.Object.IsActive = false;
        GivenUp.Raise();
        if (IsInGame()) LeavingGame.Raise();
        else Object.Destroy();
    }

    protected override void OnDisabled()
    {
        lastMoved = Now;
        ShowBar(true);
        StopRoutines();
        LoadingProgressMsg = "";
    }

    protected override void OnDestroyed()
    {
        if (instance == this) instance = null;
    }
}
