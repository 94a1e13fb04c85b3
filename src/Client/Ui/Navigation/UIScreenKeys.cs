using System.Numerics;
using Everglow.Engine.Input;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Ui;

/// <summary>
/// Lets arrow keys and a controller select the controls of a form or of a screen before the
/// game, and press them with Enter or the lower button.
/// </summary>
public sealed class UIScreenKeys : Component
{
    /// <summary>Turns of a mouse wheel.</summary>
    const float ScrollStep = 2;

    readonly List<Control> candidates = [];
    HeldRepeat up, down;
    int openedFrame;
    bool isLed;
    /// <summary>What is selected, where it is, and the dropdown list that is open then.</summary>
    (Control Control, Vector2 Place, ComboBox? List)? last;

    /// <summary>Whether Tab and Enter also move from field to field, and Enter and Space use controls other than buttons.</summary>
    public bool isForm;
    /// <summary>Drawn around the selected control while keys are used, unless the control has a ring of its own.</summary>
    public UiRect? ring;

    /// <summary>Whether nothing over this screen takes the keys.</summary>
    public bool HasKeys => IsRunning && Clock.Frame != openedFrame && UIDefaultButton.Active?.Object == Object
        && (Object.GetAbove<OverlayState>() != null || !UIManager.IsAnyShown && PagedWindow.Active == null);

    protected override void OnEnabled() => openedFrame = Clock.Frame;

    protected override void OnUpdate()
    {
        if (!HasKeys || GameInput.Instance is not { Ready: true } input) return;
        if (isForm) input.KeepUIMap();
        if (Devices.Mouse.Left.WentDown) isLed = false;
        ReplaceLost();
        var actions = input.inputActions.UI;
        // In a field of several lines the arrow keys and Enter move the cursor.
        bool isTyping = TextInput.Active != null, hasLines = TextInput.Active is { Lines: InputLines.EnterBreaks };
        up.Tick(Holds("ListUp", Key.UpArrow), Clock.Unscaled, input.listRepeatDelay, input.listRepeatInterval);
        down.Tick(Holds("ListDown", Key.DownArrow), Clock.Unscaled, input.listRepeatDelay, input.listRepeatInterval);
        if (Went("ListUp", hasLines ? Key.None : Key.UpArrow) || up.IsStep) Move(Vector2.UnitY);
        else if (Went("ListDown", hasLines ? Key.None : Key.DownArrow) || down.IsStep) Move(-Vector2.UnitY);
        else if (Went("NavLeft", isTyping ? Key.None : Key.LeftArrow) || Went("FocusLeft")) Move(-Vector2.UnitX);
        else if (Went("NavRight", isTyping ? Key.None : Key.RightArrow) || Went("FocusRight")) Move(Vector2.UnitX);
        else if (isForm && InputManager.KeyPressedThisFrame(Key.Tab)) Step(InputManager.ShiftHeld ? -1 : 1);
        else if (!hasLines && UiEvents.Selected is { IsActiveInScene: true } selected)
        {
            // On other screens Enter confirms the screen; it does not toggle its switches.
            bool isEnter = (isForm || selected.Get<Button>() != null)
                && (InputManager.KeyPressedThisFrame(Key.Enter) || InputManager.KeyPressedThisFrame(Key.NumpadEnter));
            if (isForm && isTyping && isEnter) GoOn(selected);
            else if (isEnter || Went("Submit") || isForm && !isTyping && InputManager.KeyPressedThisFrame(Key.Space)) Use(selected);
        }
        else if (!hasLines && Went("Submit")) Move(Vector2.Zero);        // nothing is selected yet, such as after a click

        bool Went(string action, Key key = Key.None) =>
            GameInput.GamepadActionPressed(actions.Get(action)!) || key != Key.None && InputManager.KeyPressedThisFrame(key);
        bool Holds(string action, Key key) => !hasLines && (actions.Get(action)!.IsDown || InputManager.KeyHeld(key));
    }

    /// <summary>
    /// A press may take away what was selected. Then the nearest control is, or the box whose list has closed.
    /// </summary>
    void ReplaceLost()
    {
        if (UiEvents.Selected is { IsActiveInScene: true } selected)
        {
            last = selected.Get<Control>() is { } control ? (control, UIGamepadNav.Middle(control), ComboBox.Opened) : null;
            return;
        }
        if (!isLed || last is not { } lost || lost.Control is { Object.IsActiveInScene: true } && lost.Control.IsAlive()) return;
        last = null;
        if (lost.List.OrNull() is { IsUsable: true } list) Select(list);
        else SelectNear(lost.Place);
    }

    void SelectNear(Vector2 place)
    {
        Gather();
        candidates.RemoveAll(static control => control is TextInput);
        if (candidates.MinBy(it => Vector2.Distance(UIGamepadNav.Middle(it), place)) is { } next) Select(next);
    }

    /// <summary>
    /// Collects the controls that can be used now, in the order of the screen; while a dropdown list is open, only its rows.
    /// </summary>
    void Gather()
    {
        candidates.Clear();
        var list = ComboBox.Opened;
        (list ?? (Component)this).Object.GetAllBelow(candidates);
        candidates.RemoveAll(control => control is ScrollBar || control == list || !control.IsUsable);
    }

    void Move(Vector2 way)
    {
        Gather();
        if (UiEvents.Selected?.Get<Control>() is not { IsUsable: true } from)
        {
            // What comes first may be gone by now, such as an answer that can be given only once.
            if (UIDefaultButton.Active?.defaultButton is { IsUsable: true } first) Select(first);
            else if (candidates.Count > 0) Select(candidates[0]);
            return;
        }
        if ((UIGamepadNav.Linked(from, way) ?? UIGamepadNav.Nearest(candidates, from, way)) is { } next) Select(next);
        else ScrollOn(Object, way);
    }

    /// <summary>Shows more of a list or a text that has nothing to select in that direction.</summary>
    internal static void ScrollOn(SceneObject window, Vector2 way) =>
        window.GetBelow<ScrollView>()?.OnScroll(new() { Scroll = way * ScrollStep });

    void Step(int by)
    {
        Gather();
        if (candidates.Count == 0) return;
        int at = UiEvents.Selected?.Get<Control>() is { } from ? candidates.IndexOf(from) + by : 0;
        Select(candidates[(at + candidates.Count) % candidates.Count]);
    }

    void Select(Control next)
    {
        isLed = true;
        UIDefaultButton.Select(next);
        next.Object.GetAbove<ScrollView>()?.Reveal(next.Transform as UiRect);
    }

    /// <summary>Leaves a text field after Enter.</summary>
    void GoOn(SceneObject field)
    {
        if (field.Get<Control>()?.Right is { IsUsable: true } next) Select(next);
        else Step(1);
    }

    void Use(SceneObject selected)
    {
        var list = ComboBox.Opened;
        isLed = true;
        UiEvents.Send<ISubmit>(selected, new());
        if (ComboBox.Opened == list) return;
        // A dropdown list may have opened or closed.
        Gather();
        if ((list ?? candidates.Find(static row => row is Toggle { IsOn: true })) is { } next) Select(next);
    }

    protected override void OnLateUpdate()
    {
        if (!ring.IsAlive()) return;
        var chosen = (isLed || GameInput.LeadsWindows) && HasKeys ? UiEvents.Selected?.Get<Control>() : null;
        ring.Object.IsActive = chosen is { Transform: UiRect } and not TextInput && chosen.Object.Get<ControlParts>()?.Ring == null;
        if (ring.Object.IsActive) Surround(ring, chosen!);
    }

    /// <summary>Fits a ring around a control.</summary>
    internal static void Surround(UiRect ring, Control chosen)
    {
        var rect = (UiRect)chosen.Transform;
        ring.SizeDelta = rect.Size * new Vector2(rect.WorldScale.X, rect.WorldScale.Y) / new Vector2(ring.WorldScale.X, ring.WorldScale.Y)
            + new Vector2(12);
        ring.WorldPosition = new(rect.ToWorld(rect.Area.Center), ring.WorldPosition.Z);
    }
}
