using System.Numerics;
using Everglow.Core.States;
using Everglow.Engine.Input;
using Everglow.Engine.Ui;
using Everglow.Ui.Input;
using Everglow.Ui.Windows;

namespace Everglow.Ui.Navigation;

/// <summary>Takes keys and a controller through a form: from control to control, into its fields and lists, and back out.</summary>
public sealed class UIFormNav : Component
{
    static UIFormNav? open;

    readonly List<Control> controls = [];
    Control? last;
    ComboBox? list;
    HeldRepeat up, down;
    bool isLed;

    /// <summary>Drawn around the chosen control while keys or a controller lead.</summary>
    [Required] public UiRect ring = null!;

    /// <summary>Raised when the player wants to leave.</summary>
    public Signal Cancelled { get; } = new();

    /// <summary>Whether a form has the keys.</summary>
    public static bool IsOpen => open is { IsRunning: true };

    /// <summary>A message or a loader lies over it, unless it is an overlay itself.</summary>
    bool IsCovered => UIManager.IsAnyShown && Object.GetAbove<OverlayState>() == null;

    protected override void OnEnabled() => open = this;

    protected override void OnDisabled()
    {
        if (open != this) return;
        open = null;
        GameInput.Instance?.ReturnFromDialog();
    }

    protected override void OnUpdate()
    {
        if (GameInput.Instance is not { Ready: true } input || IsCovered) return;
        input.KeepUIMap();
        if (Devices.Mouse.Left.WentDown) isLed = false;
        bool isTyping = InputManager.IsTextInputFocused;
        up.Tick(InputManager.KeyHeld(Key.UpArrow), Clock.Unscaled, input.listRepeatDelay, input.listRepeatInterval);
        down.Tick(InputManager.KeyHeld(Key.DownArrow), Clock.Unscaled, input.listRepeatDelay, input.listRepeatInterval);
        if (input.UICancelPressedThisFrame && !input.CancelIsTaken && (!isTyping || LastUsedInputDevice.IsGamepad)) Cancelled.Raise();
        else if (InputManager.KeyPressedThisFrame(Key.Tab)) Step(InputManager.ShiftHeld ? -1 : 1);
        else if (Way(input, isTyping) is var way && way != default) Move(way);
        else if (input.UISubmitPressedThisFrame || !isTyping && InputManager.KeyPressedThisFrame(Key.Space)) Submit(isTyping);
    }

    Vector2 Way(GameInput input, bool isTyping)
    {
        static bool Pressed(Key key) => InputManager.KeyPressedThisFrame(key);
        if (input.UIListUpRepeatThisFrame || Pressed(Key.UpArrow) || up.IsStep) return Vector2.UnitY;
        if (input.UIListDownRepeatThisFrame || Pressed(Key.DownArrow) || down.IsStep) return -Vector2.UnitY;
        if (input.UIFocusLeftPressedThisFrame || input.UINavigateLeftPressedThisFrame || !isTyping && Pressed(Key.LeftArrow)) return -Vector2.UnitX;
        return input.UIFocusRightPressedThisFrame || input.UINavigateRightPressedThisFrame || !isTyping && Pressed(Key.RightArrow) ? Vector2.UnitX : default;
    }

    /// <summary>What can be used now, in the order of the form; while a list is open, only its rows.</summary>
    void Gather()
    {
        controls.Clear();
        Object.GetAllBelow(controls);
        list = controls.Find(static control => control is ComboBox { IsOpen: true }) as ComboBox;
        controls.RemoveAll(control => control is ScrollBar || !control.IsUsable || list != null && (control == list || !UIGamepadNav.IsWithin(control.Transform, list.Object)));
    }

    Control? Current => UiEvents.Selected?.Get<Control>() is { } selected && controls.Contains(selected) ? selected : null;

    /// <summary>Where somebody is who has chosen nothing yet.</summary>
    Control? Start => list != null ? controls.Find(static row => row is Toggle { IsOn: true })
        : last.IsAlive() && controls.Contains(last) ? last : controls.FirstOrDefault();

    /// <summary>The chosen control; where there is none, the first press only shows one.</summary>
    Control? Arrive()
    {
        Gather();
        if (Current is { } current) return current;
        if (Start is { } start) Select(start);
        return null;
    }

    void Step(int by)
    {
        if (Arrive() is { } current) Select(controls[(controls.IndexOf(current) + by + controls.Count) % controls.Count]);
    }

    void Move(Vector2 way)
    {
        if (Arrive() is not { } current) return;
        var linked = way.Y > 0 ? current.Up : way.Y < 0 ? current.Down : way.X < 0 ? current.Left : current.Right;
        if ((linked is { IsUsable: true } ? linked : UIGamepadNav.Nearest(controls, current, way)) is { } next) Select(next);
    }

    void Select(Control next)
    {
        if (list == null) last = next;
        isLed = true;
        next.Object.GetAbove<ScrollView>()?.Reveal(next.Transform as UiRect);
        if (next is TextInput field) field.Activate();
        else UiEvents.Selected = next.Object;
    }

    /// <summary>Where keys begin on another page.</summary>
    public void BeginAt(Control first)
    {
        last = first;
        if (isLed) Select(first);
    }

    void Submit(bool isTyping)
    {
        Gather();
        // Enter alone does what the page is for.
        if ((Current ?? Start as Button ?? Arrive()) is not { } current) return;
        if (isTyping)
        {
            // A field has been filled in; what comes next is often another one.
            if (current.Right is { IsUsable: true } next) Select(next);
            else Step(1);
            return;
        }
        isLed = true;
        UIGamepadNav.Press(current);
        if (!IsCovered && IsRunning) Arrive();         // a list has opened or gone away
    }

    protected override void OnLateUpdate()
    {
        var chosen = isLed && !IsCovered ? UiEvents.Selected?.Get<Control>() : null;
        bool isShown = chosen is not (null or TextInput) && chosen.Object.Get<ControlParts>()?.Ring == null && chosen.Transform is UiRect;
        ring.Object.IsActive = isShown;
        if (!isShown) return;
        var rect = (UiRect)chosen!.Transform;
        ring.SizeDelta = rect.Size * new Vector2(rect.WorldScale.X, rect.WorldScale.Y) / new Vector2(ring.WorldScale.X, ring.WorldScale.Y) + new Vector2(12);
        ring.WorldPosition = new(rect.ToWorld(rect.Area.Center), ring.WorldPosition.Z);
    }
}
