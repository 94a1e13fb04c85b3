using Everglow.Editing;
using Everglow.Engine.Input;
using Everglow.Input;
using Everglow.Story;
using Everglow.World;

namespace Everglow.Films;

/// <summary>The editor for cutscenes: the film, the page that is shown, and all that changes them.</summary>
/// <remarks>Its windows and lists are components of their own. They call it, and hear what it tells.</remarks>
public sealed partial class Dialogger_EditorManager : Component
{
    const int HistoryLimit = 100;

    static Dialogger_EditorManager? instance;

    /// <summary>Where the stage stands.</summary>
    [Required] public Transform stage = null!;

    History history = null!;
    /// <summary>What is due at the end of the frame: to write down what stands on the stage, and to show the page anew.</summary>
    bool mustRecord, mustShow, isSettling;

    public static Dialogger_EditorManager? Instance => instance.OrNull();

    /// <summary>Raised when the page, its lines or the cast are others.</summary>
    public Signal Refreshed { get; } = new();
    /// <summary>Raised with a thing that was changed on the stage.</summary>
    public Signal<IStaged> Edited { get; } = new();
    /// <summary>Raised before the page is turned, copied or saved, and before a step back.</summary>
    /// <remarks>Who holds a text that is still being typed hands it over.</remarks>
    public Signal Settling { get; } = new();

    /// <summary>The stage with the cast. A change of the cast makes another one.</summary>
    public Dialogger_Manager player { get; private set; } = null!;
    public Dialogger_Data dData => player.dData;
    /// <summary>The shown page; 0 is the one that loads the cast.</summary>
    public int pageNum { get; private set; }
    public bool IsSetup => pageNum == 0;
    public List<List<string>> Pages => dData.frames!;
    /// <summary>The lines of the shown page. <see cref="Rewrite"/> changes them.</summary>
    public List<string> Page => Pages[pageNum];
    /// <summary>Whether something is being dragged, or moved with a key that is held. All of it is one step back.</summary>
    public bool isDragging { get; set; }

    /// <summary>Whether keys belong to a text field or a dialog, and not to the page.</summary>
    public bool blockArrowKeys => InputManager.IsTextInputFocused || DialogGround.IsShown;

    /// <summary>Whether the stage shows the page, so that it can be written down.</summary>
    bool IsOnStage => !IsSetup && !player.IsAssetLoadInProgress && player.pageNumber == pageNum;

    protected override void OnCreated()
    {
        instance = this;
        history = new(HistoryLimit, () => dData.Write(), Restore, () => isDragging);
        history.Moved.Add(OnMoved);
        Host.Current.Quitting.Add(Settle);
        Refreshed.Add(SelectAgain);
        PrepareSettings();
        PrepareSetup();
        draft = drafts.TakeNumber(out draftHeld);
        Open(new() { frames = [[]] }, "", "");
        OfferDraft();
    }

    protected override void OnEnabled() => this.OnCancel(() =>
    {
        Button_HideOptions();
        Button_HideRellsTools();
    });

    protected override void OnDestroyed()
    {
        Host.Current.Quitting.Remove(Settle);
        draftHeld?.Dispose();
    }

    /// <summary>Puts another film in place of the present one. No step leads back from there, for it is saved elsewhere.</summary>
    void LoadJsonCustom(Dialogger_Data film)
    {
        (pageNum, mustRecord, mustShow) = (0, false, false);
        ResetScene(film);
        history.Begin();
        Refreshed.Raise();
    }

    /// <summary>Makes a stage with the cast of the film. What it held before is gone.</summary>
    void ResetScene(Dialogger_Data film)
    {
        player.OrNull()?.Object.Destroy();
        Music.Stop();
        Music.Clear();
        player = Templates.Make("Prefab/CutsceneStage", stage)!.Get<Dialogger_Manager>()!;
        player.editor = true;
        player.IsHeld = () => isDragging || blockArrowKeys || Dialogger_RightClickManager.IsShown;
        player.Turning.Add(Settle);
        ApplySettings();
        player.LoadFailed.Add(Warn);
        player.Loaded.Add(() =>
        {
            if (fileStats.Text == CastComes) OnMoved();
            RefreshPage();
        });
        player.Load(film);
    }

    protected override void OnUpdate()
    {
        if (blockArrowKeys) return;
        foreach (var key in Devices.Keyboard.Events)
        {
            if (key is not { Kind: KeyEventKind.Down, Command: 'z', IsRepeat: false } || !key.Modifiers.HasFlag(Modifiers.Ctrl)) continue;
            if (key.Modifiers.HasFlag(Modifiers.Shift)) LoadLastRedo();
            else LoadLastUndo();
        }
    }

    /// <summary>Goes on with the stage, where pages with a time turn by themselves, and answers lead to others.</summary>
    void Follow()
    {
        pageNum = player.pageNumber;
        Refreshed.Raise();
    }

    protected override void OnLateUpdate()
    {
        if (!IsSetup && player.pageNumber > 0 && player.pageNumber != pageNum) Follow();
        if (!isDragging) Finish();
        history.Flush();
    }

    void Finish()
    {
        if (mustRecord) RecordEntities();
        if (mustShow) RefreshPage();
    }

    /// <summary>Writes down all that waits for it.</summary>
    public void Settle()
    {
        if (isSettling) return;
        isSettling = true;
        try { Settling.Raise(); }
        finally { isSettling = false; }
        Finish();
        isDragging = false;
        history.Flush();
    }

    /// <summary>Shows the page on the stage as its lines say.</summary>
    void RefreshPage()
    {
        mustShow = false;
        if (!IsSetup && !player.IsAssetLoadInProgress) player.LoadPage(pageNum);
        Refreshed.Raise();
    }

    /// <summary>Shows the page from its beginning.</summary>
    [Bindable]
    public void RefreshButtonPressed()
    {
        Settle();
        RefreshPage();
    }
}
