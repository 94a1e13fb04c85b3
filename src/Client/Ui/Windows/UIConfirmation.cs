using Everglow.Audio;
using Everglow.Engine.Input;
using Everglow.Engine.Physics;
using Everglow.Engine.Platform;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Ui;

/// <summary>A question with two answers. It gets the keys before the player's hero.</summary>
[RunOrder(-250)]
public sealed class UIConfirmation : Component
{
    public const string DefaultYesSound = "SFX_Interact_Yes", DefaultNoSound = "SFX_Interact_No";
    const int NavYes = 0, NavNo = 1, NavOther = 2;

    /// <summary>The open question, or null.</summary>
    public static UIConfirmation? instance { get => field.OrNull(); private set; }
    public static bool IsAsking => instance is { clickedAlready: false };
    /// <summary>Whether the player has just given an answer; else the question closes by itself.</summary>
    public static bool IsAnswered => instance is { clickedAlready: true };

    [Required] public Button BtnYes = null!;
    [Required] public Button BtnNo = null!;
    public Button? XBtn;
    /// <summary>Does something else and declines; few questions have it.</summary>
    public Button? BtnOther;
    /// <summary>Presses the highlighted answer, and shows the button for it there.</summary>
    public InputActionButton? submitShortcut;
    public CanvasGroup? interactionCanvasGroup;
    public SceneObject? fullscreenClickBlocker;
    [Required] public TextLabel textMessage = null!;
    [Required] public TextLabel textHeader = null!;
    [Required] public TextLabel textYes = null!;
    [Required] public TextLabel textNo = null!;

    /// <summary>Covers the answers for a moment.</summary>
    [Required] public SceneObject fresh = null!;
    /// <summary>Shows how an answer is selected, while none is.</summary>
    public SceneObject? wayToYes;

    bool interactionLocked, clickedAlready, needsChoice;
    Action? onYes, onNo;
    string yesSound = DefaultYesSound;
    int navIndex = -1;

    /// <summary>Asks the player a question.</summary>
    /// <remarks>If it closes without an answer, that counts as no; another open question is declined now.</remarks>
    /// <param name="yesSound">Played when the answer is yes.</param>
    /// <param name="blocksScreen">Whether it darkens the world and keeps clicks from it.</param>
    /// <param name="unexpected">
    /// Whether the player has done nothing to be asked. Then it waits for the end of another question, message, form, typed line,
    /// film or fight, and no answer is selected, so that a key meant for something else gives none.
    /// </param>
    /// <param name="sound">Played when it opens.</param>
    /// <param name="isOver">Whether it need not be asked any more; it may have waited.</param>
    /// <param name="other">A third answer, which also declines.</param>
    /// <returns>The question, unless it has to wait.</returns>
    public static UIConfirmation? Ask(string title, string question, string yes, Action? onYes, string no, Action? onNo = null,
        string yesSound = DefaultYesSound, bool blocksScreen = true, bool unexpected = false, string? sound = null,
        Func<bool>? isOver = null, (string Text, Action Act)? other = null)
    {
        if (isOver?.Invoke() == true) return null;
        // Who is invited twice has one answer, and has not declined the first time.
        if (unexpected && instance is { clickedAlready: false } open && (open.textHeader.Text, open.textMessage.Text) == (title, question))
            return null;
        // A question from somebody else must neither decline another one nor close what the player reads or fills in.
        if (UIManager.IsShown("Loader") || unexpected && (UIManager.IsDialogOpen || UIManager.IsPlayerBusy))
        {
            UIManager.ShowLater(question, false,
                () => Ask(title, question, yes, onYes, no, onNo, yesSound, blocksScreen, unexpected, sound, isOver, other));
            return null;
        }
        UIManager.ChangeState("Confirm");
        if (instance is not { } asked) return null;
        (asked.textHeader.Text, asked.textMessage.Text, asked.textYes.Text, asked.textNo.Text) = (title, question, yes, no);
        (asked.onYes, asked.onNo, asked.yesSound) = (onYes, onNo, yesSound);
        if (other is { } more) asked.Offer(more.Text, more.Act);
        if (unexpected) asked.NeedChoice();
        if (!blocksScreen) asked.LetClicksThrough();
        PlaySound(sound);
        return asked;
    }

    public static void PlaySound(string? name)
    {
        if (!string.IsNullOrWhiteSpace(name)) AudioManager.Play(name);
    }

    /// <summary>Whether keys and controllers give an answer. They wait as long as clicks do.</summary>
    public bool ShortcutsArmed => !fresh.IsActive;

    public Button? NavButton(int i) => i switch { NavYes => BtnYes, NavNo => BtnNo, NavOther => BtnOther, _ => null };

    protected override void OnCreated() => instance = this;

    protected override void OnEnabled()
    {
        SetFullscreenClickBlocker(false);
        BtnYes.Clicked.Add(ClickYes);
        BtnNo.Clicked.Add(ClickNo);
        XBtn?.Clicked.Add(ClickNo);
        this.OnCancel(Decline, inFront: true);
        // The keys of a line that the question has interrupted are no answer.
        if (TextInput.Waiting != null) NeedChoice();
        GameInput.Instance?.EnablePlayerAndUIMaps();
    }

    void Offer(string text, Action act)
    {
        if (!BtnOther.IsAlive()) return;
        BtnOther.Object.IsActive = true;
        BtnOther.Text = text;
        BtnOther.Clicked.Add(() =>
        {
            act();
            ClickNo();
        });
    }

    /// <summary>Where the player has done nothing to be asked, a press at once was meant for what he saw before.</summary>
    void Decline()
    {
        if (!needsChoice || ShortcutsArmed) UIGamepadNav.Press(BtnNo);
    }

    void NeedChoice()
    {
        needsChoice = true;
        if (wayToYes.IsAlive()) wayToYes.IsActive = true;
        if (submitShortcut.IsAlive()) submitShortcut.Object.IsActive = false;
    }

    void LetClicksThrough()
    {
        if (Object.Get<IDarkens>() is { } window) window.Darkens = false;
        if (Object.Find("UIConfirmContainer/WindowContainer") is not { } container || container.Get<BoxCollider>() is not { } collider)
            return;
        collider.DestroyNow();
        if (container.Get<Image>() is { } image) image.HitTarget = false;
    }

    protected override void OnUpdate()
    {
        // Keys typed into a text field answer nothing.
        if (clickedAlready || interactionLocked || InputManager.IsTextInputFocused) return;
        var input = GameInput.Instance;
        if (input?.UINavigateLeftPressedThisFrame() == true || InputManager.KeyPressedThisFrame(Key.LeftArrow)) Highlight(-1);
        else if (input?.UINavigateRightPressedThisFrame() == true || InputManager.KeyPressedThisFrame(Key.RightArrow)) Highlight(1);
        if (needsChoice || !ShortcutsArmed) return;
        using var press = PlayerPress.Handle();          // the answer may open a page, as after a click
        if (InputManager.KeyPressedThisFrame(Key.E)) ClickYes();
        if (InputManager.KeyPressedThisFrame(Key.X)) ClickNo();
    }

    void Highlight(int by)
    {
        int target = Math.Clamp(Math.Max(navIndex, 0) + by, NavYes, BtnOther is { Object.IsActive: true } ? NavOther : NavNo);
        needsChoice = false;
        if (wayToYes.IsAlive()) wayToYes.IsActive = false;
        if (target == navIndex) return;
        var pointer = new PointerEvent();
        if (NavButton(navIndex) is { } old) UiEvents.Send<IPointerExit>(old.Object, pointer);
        navIndex = target;
        var button = NavButton(target)!;
        UiEvents.Send<IPointerEnter>(button.Object, pointer);
        if (!submitShortcut.IsAlive()) return;
        submitShortcut.Object.IsActive = true;
        submitShortcut.targetButton = button.Object;
        submitShortcut.Transform.SetParent(button.Transform, false);
    }

    /// <summary>Gives the highlighted answer; yes if none is highlighted.</summary>
    public void ConfirmDefaultSelection()
    {
        if (clickedAlready || interactionLocked || needsChoice || !ShortcutsArmed) return;
        var selected = UiEvents.Selected;
        bool isNo = navIndex == NavNo || navIndex < 0 && selected != null && (selected == BtnNo.Object || selected == XBtn?.Object);
        if (navIndex == NavOther) UIGamepadNav.Press(BtnOther);
        else if (isNo) ClickNo();
        else ClickYes();
    }

    [Bindable] public void ClickYes() => Answer(yesSound, onYes);
    [Bindable] public void ClickNo() => Answer(DefaultNoSound, onNo);

    void Answer(string sound, Action? action)
    {
        if (clickedAlready) return;
        clickedAlready = true;
        PlaySound(sound);
        var input = GameInput.Instance;
        input?.EnablePlayerMap();
        try { action?.Invoke(); }
        finally
        {
            // A window behind the question keeps the controller's input.
            if (input is { IsUIMapActive: false } && input.AnyWindowOpen()) input.EnableUIMap();
            Object.Destroy();
        }
    }

    public void SetInteractionDelay(float seconds)
    {
        if (seconds > 0 && interactionCanvasGroup != null) Run(HoldBack(seconds, interactionCanvasGroup));
    }

    IEnumerator<Wait> HoldBack(float seconds, CanvasGroup group)
    {
        (interactionLocked, group.Interactable) = (true, false);
        yield return Wait.RealSeconds(seconds);
        (interactionLocked, group.Interactable) = (false, true);
    }

    /// <summary>Declines by itself, whatever has become of the window that asks.</summary>
    public void DeclineAfter(float seconds) => Run(DeclineLater(seconds));

    IEnumerator<Wait> DeclineLater(float seconds)
    {
        yield return Wait.RealSeconds(seconds);
        ClickNo();
    }

    public void SetFullscreenClickBlocker(bool active)
    {
        if (fullscreenClickBlocker.IsAlive()) fullscreenClickBlocker.IsActive = active;
    }

    public void Disable()
    {
        BtnYes.Clicked.Remove(ClickYes);
        BtnNo.Clicked.Remove(ClickNo);
        XBtn?.Clicked.Remove(ClickNo);
    }

    protected override void OnDisabled() => SetFullscreenClickBlocker(false);

    protected override void OnDestroyed()
    {
        if (instance == this) instance = null;
        if (clickedAlready) return;
        // A question that closes without an answer counts as declined.
        clickedAlready = true;
        GameInput.Instance.OrNull()?.ReturnFromDialog();
        onNo?.Invoke();
    }
}
