using Everglow.Engine.Input;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Ui;

/// <summary>Moves a controller's highlight over buttons and presses them: a menu bar of the game, or the buttons of a window.</summary>
public sealed partial class UIGamepadNav : Component
{
    static readonly List<UIGamepadNav> instances = [];
    static UIGamepadNav? focused;

    /// <summary>The buttons, in order.</summary>
    public Button?[] buttons = [];
    public int startIndex;
    /// <summary>Shows and hides some of the buttons. The player stays in the menu bar after it.</summary>
    public Button? moreButton;
    /// <summary>Whether it belongs to a window; else it is a menu bar that the player opens first.</summary>
    public bool windowMode;
    /// <summary>Whether moving the highlight also presses the button, as for tabs.</summary>
    public bool clickOnSelect;
    public bool useBumpers = true;
    public bool vertical;
    /// <summary>Whether it moves to the nearest button in a direction instead of the next in the list.</summary>
    public bool spatial;
    public bool dpadInSpatial;
    /// <summary>Whether it reaches text fields, lists and switches too, and not only buttons.</summary>
    public bool reachesFields;
    /// <summary>Drawn around the highlighted control, where the hover state is hard to see.</summary>
    public UiRect? ring;
    public Button?[] tabButtons = [];
    public SceneObject? defaultSelection;
    /// <summary>Whether it works only while it has the focus.</summary>
    public bool exclusiveFocus;
    public bool suppressSubmit, suppressNav;

    UIGamepadNav? previousFocus;
    bool selectionInitialized, wasLed;

    /// <summary>Opens what the button below a menu bar is for.</summary>
    /// <returns>False when there is nothing to open.</returns>
    public static Func<bool> OpenBelow { get; set; } = static () => false;

    /// <summary>Raised with the index of the newly highlighted button.</summary>
    public Signal<int> SelectionChanged { get; } = new();
    public bool IsNavOpen { get; private set; }
    public int CurrentIndex { get; private set; }

    /// <summary>The one that has the focus among windows.</summary>
    public static UIGamepadNav? FocusedWindowNav => focused.OrNull();

    /// <summary>Whether the player is in a menu bar.</summary>
    public static bool AnyNavOpen
    {
        get
        {
            foreach (var nav in instances)
                if (nav.IsNavOpen && nav.IsRunning) return true;
            return false;
        }
    }

    public static void SetFocus(UIGamepadNav? nav) => focused = nav;

    public static void ClearFocus(UIGamepadNav nav)
    {
        if (focused == nav) focused = null;
    }

    protected override void OnEnabled()
    {
        instances.RemoveAll(static nav => !nav.IsAlive());
        instances.Add(this);
        (IsNavOpen, selectionInitialized, wasLed) = (false, false, false);
        if (windowMode) Run(FirstHighlight());
    }

    IEnumerator<Wait> FirstHighlight()
    {
        yield return Wait.NextFrame;
        if (selectionInitialized || !IsRunning) yield break;
        if (!spatial)
        {
            if (buttons.Length > 0) HighlightFirst(startIndex);
            yield break;
        }
        GatherCandidates();
        if (candidates.Count == 0) yield break;
        selectionInitialized = true;
        if (defaultSelection.IsAlive()) SelectButtonOf(defaultSelection);
        if (SpatialSelection == null && GameInput.LeadsWindows) SetSpatial(FirstCandidate);
    }

    protected override void OnDisabled()
    {
        instances.Remove(this);
        SetSpatial(null);
        IsNavOpen = false;
        if (focused == this) focused = previousFocus.OrNull();
        previousFocus = null;
    }

    protected override void OnUpdate()
    {
        if (GameInput.Instance is not { Ready: true } input) return;
        if (!windowMode)
        {
            if (buttons.Length > 0) RunBar(input);
            return;
        }
        if (buttons.Length == 0 && !spatial || suppressNav || !input.IsUIMapActive || UIManager.IsDialogOpen) return;
        if (FocusedWindowNav is { } owner ? owner != this : exclusiveFocus) return;
        if (InputManager.IsTextInputFocused && Devices.Keyboard.AnyWentDown) return;      // Enter belongs to the text
        ShowWhenLed();
        if (spatial) RunSpatial(input);
        else RunList(input);
    }

    /// <summary>Shows where the player is who takes up keys or a controller after a mouse, which needs no highlight.</summary>
    void ShowWhenLed()
    {
        if (wasLed == GameInput.LeadsWindows) return;
        wasLed = !wasLed;
        if (!wasLed) return;
        if (!spatial) Highlight(selectionInitialized ? ButtonAt(CurrentIndex) : null, true);
        else if (SpatialSelection is { IsRunning: true }) Highlight(SpatialSelection, true);
        else
        {
            GatherCandidates();
            SetSpatial(FirstCandidate);
        }
    }

    void RunBar(GameInput input)
    {
        if (UIManager.IsDialogOpen)
        {
            if (IsNavOpen) CloseNav(false);
            return;
        }
        if (!IsNavOpen)
        {
            if (!InputManager.InputEnabled) return;
            if (input.MenuNavRightPressedThisFrame()) OpenNav(input, true);
            else if (input.MenuNavLeftPressedThisFrame()) OpenNav(input, false);
            return;
        }
        bool wantsToPlay = LastUsedInputDevice.IsKeyboardMouse && GameInput.MouseOrKeyboardActiveThisFrame() && !input.LeadingKeyWentDown;
        if (input.UINavigateLeftPressedThisFrame() || input.UITabPrevPressedThisFrame() || input.UIFocusLeftPressedThisFrame())
            MoveSelection(-1);
        if (input.UINavigateRightPressedThisFrame() || input.UITabNextPressedThisFrame() || input.UIFocusRightPressedThisFrame())
            MoveSelection(1);
        if ((input.UIListDownPressedThisFrame() || input.QuestTrackerControlPressedThisFrame()) && OpenBelow())
        {
            input.RefreshUIGrace();
            CloseNav(false);
        }
        else if (input.UISubmitPressedThisFrame()) Submit(input);
        else if (wantsToPlay) CloseNav(true);
    }

    void RunList(GameInput input)
    {
        bool back = vertical ? input.UIListUpPressedThisFrame()
            : input.UINavigateLeftPressedThisFrame() || useBumpers && input.UITabPrevPressedThisFrame();
        bool forward = vertical ? input.UIListDownPressedThisFrame()
            : input.UINavigateRightPressedThisFrame() || useBumpers && input.UITabNextPressedThisFrame();
        if (back) MoveSelection(-1);
        if (forward) MoveSelection(1);
        if (!suppressSubmit && ButtonAt(CurrentIndex) is { } chosen && input.UISubmitPressedThisFrame()) Press(chosen);
    }

    void OpenNav(GameInput input, bool fromRight)
    {
        IsNavOpen = true;
        this.OnCancel(() => CloseNav(true));
        if (LastUsedInputDevice.IsGamepad) input.EnableUIMap();
        else input.LeadByKeys();
        int start = Math.Clamp(startIndex, 0, buttons.Length - 1);
        int found = fromRight ? FindSelectable(start) : startIndex > (buttons.Length - 1) / 2 ? FindSelectable(0) : FindLastSelectable();
        Select(found < 0 ? start : found);
    }

    void CloseNav(bool returnToPlayer)
    {
        Highlight(ButtonAt(CurrentIndex), false);
        IsNavOpen = false;
        this.OnCancel(null);
        UiEvents.Selected = null;
        if (returnToPlayer) GameInput.Instance?.EnablePlayerMap();
    }

    void Submit(GameInput input)
    {
        if (moreButton != null && ButtonAt(CurrentIndex) == moreButton)
        {
            Press(moreButton);
            return;
        }
        input.RefreshUIGrace();
        CloseNav(false);
        Press(ButtonAt(CurrentIndex));
    }

    Button? ButtonAt(int at) => at >= 0 && at < buttons.Length ? buttons[at].OrNull() : null;

    /// <summary>What is not drawn, such as a menu that is folded away, cannot be selected.</summary>
    static bool IsSelectable(Control? button) =>
        button.IsAlive() && button is { IsRunning: true, Interactable: true, Target: not { Enabled: false } };

    int FindSelectable(int from)
    {
        for (int i = 0; i < buttons.Length; i++)
            if (IsSelectable(buttons[(from + i) % buttons.Length])) return (from + i) % buttons.Length;
        return -1;
    }

    int FindLastSelectable() => Array.FindLastIndex(buttons, IsSelectable);

    void MoveSelection(int by)
    {
        int count = buttons.Length, to = CurrentIndex;
        for (int i = 0; i < count; i++)
        {
            to = (to + by + count) % count;
            if (IsSelectable(buttons[to])) break;
        }
        if (to == CurrentIndex || !IsSelectable(buttons[to])) return;
        Highlight(ButtonAt(CurrentIndex), false);
        Select(to);
        if (windowMode && clickOnSelect) Press(ButtonAt(to));
    }

    void Select(int at)
    {
        CurrentIndex = at;
        Highlight(ButtonAt(at), true);
        SelectionChanged.Raise(at);
    }

    void HighlightFirst(int from)
    {
        int first = FindSelectable(Math.Clamp(from, 0, buttons.Length - 1));
        if (first < 0) return;
        selectionInitialized = true;
        if (spatial) SetSpatial(buttons[first]);
        else Select(first);
    }

    /// <summary>Replaces the buttons.</summary>
    /// <param name="newButtons">The buttons in order.</param>
    /// <param name="takeFocus">Whether only this one reacts to the controller until it is hidden.</param>
    public void SetButtons(Button?[] newButtons, bool takeFocus)
    {
        if (selectionInitialized) Highlight(ButtonAt(CurrentIndex), false);
        SetSpatial(null);
        (buttons, selectionInitialized, CurrentIndex) = (newButtons, false, 0);
        if (buttons.Length == 0) return;
        HighlightFirst(0);
        if (!takeFocus) return;
        exclusiveFocus = true;
        if (FocusedWindowNav != this) previousFocus = FocusedWindowNav;
        SetFocus(this);
    }

    /// <summary>Lets keys and controllers go on from there; a mouse needs no highlight.</summary>
    public void LeadTo(SceneObject it)
    {
        if (GameInput.LeadsWindows) SelectButtonOf(it);
    }

    /// <summary>Highlights the button on an object or below it.</summary>
    public void SelectButtonOf(SceneObject? it)
    {
        if (!it.IsAlive()) return;
        if (spatial)
        {
            if (it.GetBelow<Button>(true) is not { } found) return;
            selectionInitialized = true;
            SetSpatial(found);
            return;
        }
        int at = Array.FindIndex(buttons, button => button.IsAlive() && button.Transform.IsBelow(it.Transform));
        if (at < 0) return;
        Highlight(ButtonAt(CurrentIndex), false);
        selectionInitialized = true;
        Select(at);
    }

    /// <summary>Makes a control look as if the pointer were over it, or not.</summary>
    internal static void Highlight(Control? button, bool on)
    {
        if (!button.IsAlive()) return;
        if (on) UiEvents.Send<IPointerEnter>(button.Object, new());
        else UiEvents.Send<IPointerExit>(button.Object, new());
        if (button.Object.Get<ControlParts>() is { } parts) parts.IsLed = on && GameInput.LeadsWindows;
    }

    /// <summary>The control that is being clicked without the pointer; what opens because of it belongs beside it.</summary>
    internal static SceneObject? Pressed { get; private set; }

    /// <summary>Clicks a control.</summary>
    internal static void Press(Control? button)
    {
        if (button.IsAlive()) Press(button.Object);
    }

    internal static void Press(SceneObject target)
    {
        Pressed = target;
        var pointer = new PointerEvent();
        UiEvents.Send<IPointerDown>(target, pointer);
        UiEvents.Send<IPointerUp>(target, pointer);
        UiEvents.Send<IPointerClick>(target, pointer);
        Pressed = null;
    }
}
