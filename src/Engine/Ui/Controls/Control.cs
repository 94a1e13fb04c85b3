using Everglow.Engine.Animation;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>How a control shows its state.</summary>
public enum ControlLook { Tint, Sprites, Triggers, None }

public enum ControlState { Normal, Highlighted, Pressed, Selected, Disabled }

/// <summary>Base of everything that the player can use: buttons, sliders, text fields.</summary>
public abstract class Control : Component, IPointerEnter, IPointerExit, IPointerDown, IPointerUp, ISelect, IDeselect
{
    const ControlState Unknown = (ControlState)(-1);
    static readonly List<Control> Running = [], Showing = [];

    bool isHovered, isPressed, isSelected, isAllowed;
    (int Groups, int Tree) allowedAt = (-1, -1);
    Sprite? plain, dressed;
    Color from, to;
    float fadeTime;
    ControlState shown = Unknown;

    /// <summary>Raised for each control that is enabled.</summary>
    public static Signal<Control> Appeared { get; } = new();

    public bool Interactable { get; set; } = true;
    /// <summary>Whether it looks disabled although it can be used, for a press that only tells why nothing happens.</summary>
    public bool IsDimmed { get; set; }
    /// <summary>Whether pressing it leaves the selection unchanged, as keys of an on-screen keyboard must.</summary>
    public bool KeepsSelection { get; set; }
    /// <summary>The graphic that shows the state; by default the one on this object.</summary>
    public Graphic? Target { get; set => Restyle(out field, value); }
    public ControlLook Look { get; set => Restyle(out field, value); }

    // The appearance of the target in each state: a tint or a sprite.
    public ControlStyle Normal { get; set => Restyle(out field, value); } = Color.White;
    public ControlStyle Hovered { get; set => Restyle(out field, value); } = Color.White;
    public ControlStyle Pressed { get; set => Restyle(out field, value); } = new Color(0.8f, 0.8f, 0.8f);
    public ControlStyle Selected { get; set => Restyle(out field, value); } = Color.White;
    public ControlStyle Disabled { get; set => Restyle(out field, value); } = new Color(0.8f, 0.8f, 0.8f, 0.5f);
    /// <summary>Duration of the fade between two tints in seconds.</summary>
    public float Fade { get; set; } = 0.1f;

    // Where arrow keys and controllers move the selection.
    public Control? Up { get; set; }
    public Control? Down { get; set; }
    public Control? Left { get; set; }
    public Control? Right { get; set; }

    /// <summary>Whether it can be used, considering all groups above it.</summary>
    public bool IsUsable => Interactable && IsRunning && CanvasGroup.Allows(Transform);

    /// <summary>The first that applies: disabled, pressed, hovered, selected, normal.</summary>
    public virtual ControlState State =>
        Forced ?? (!Interactable || IsDimmed || !IsAllowed ? ControlState.Disabled : isPressed ? ControlState.Pressed
        : isHovered ? ControlState.Highlighted : isSelected ? ControlState.Selected : ControlState.Normal);

    // Cached until a group or the tree has changed.
    bool IsAllowed
    {
        get
        {
            var now = (CanvasGroup.Changes, Host.Current.TreeVersion);
            if (allowedAt != now) (allowedAt, isAllowed) = (now, CanvasGroup.Allows(Transform));
            return isAllowed;
        }
    }

    /// <summary>Shows all controls in one state, for the gallery.</summary>
    internal static ControlState? Forced { get; set; }

    internal static void Join(Host host)
    {
        Running.Clear();
        Forced = null;
        host.At(FrameStep.Layout, () =>
        {
            // Showing a state may enable and disable other controls, which would change the list of running ones.
            Showing.Clear();
            Showing.AddRange(Running);
            foreach (var control in Showing)
                if (control.IsOn) control.ShowState(host.Clock.UnscaledDelta);
        });
    }

    private protected override void Switched()
    {
        if (IsOn)
        {
            Running.Add(this);
            (isHovered, isPressed, shown) = (false, false, Unknown);
            ShowState(0);
            Appeared.Raise(this);
            return;
        }
        Running.Remove(this);
        if (isSelected && UiEvents.Selected == Object) UiEvents.Selected = null;
        (isHovered, isPressed, isSelected) = (false, false, false);
    }

    void Restyle<T>(out T field, T value)
    {
        field = value;
        shown = Unknown;
    }

    void ShowState(float delta)
    {
        var state = State;
        if (state == shown && fadeTime < 0) return;
        var target = Target.OrNull() ?? Object.Get<Graphic>();
        if (state != shown) Begin(state, target);
        if (Look != ControlLook.Tint || target == null)
        {
            fadeTime = -1;
            return;
        }
        fadeTime += delta;
        float share = Fade <= 0 ? 1 : Num.Clamp01(fadeTime / Fade);
        target.Tint = Color.Lerp(from, to, share);
        if (share >= 1) fadeTime = -1;
    }

    void Begin(ControlState state, Graphic? target)
    {
        bool isFirst = shown == Unknown;
        shown = state;
        switch (Look)
        {
            case ControlLook.Tint:
                to = StyleOf(state).Color;
                from = isFirst || target == null ? to : target.Tint;
                fadeTime = 0;
                break;
            case ControlLook.Sprites when target is Image image:
                // If the game has set another sprite meanwhile, that is the new normal one.
                if (image.Sprite != dressed) plain = image.Sprite;
                image.Sprite = dressed = StyleOf(state).Sprite ?? (state == ControlState.Pressed ? Hovered.Sprite : null) ?? plain;
                break;
            case ControlLook.Triggers: Object.Get<Animator>()?.Trigger(state.ToString()); break;
        }
        Object.Get<ControlParts>()?.Show(state);
        StateShown(state);
    }

    ControlStyle StyleOf(ControlState state) => state switch
    {
        ControlState.Highlighted => Hovered, ControlState.Pressed => Pressed, ControlState.Selected => Selected,
        ControlState.Disabled => Disabled, _ => Normal,
    };

    /// <summary>Called when the control begins to show another state.</summary>
    protected virtual void StateShown(ControlState state) { }

    public virtual void OnPointerEnter(PointerEvent e) => isHovered = true;
    public virtual void OnPointerExit(PointerEvent e) => isHovered = false;
    public virtual void OnPointerDown(PointerEvent e) => isPressed |= e.Button == PointerButton.Left;
    public virtual void OnPointerUp(PointerEvent e) => isPressed &= e.Button != PointerButton.Left;
    public virtual void OnSelect(PointerEvent e) => isSelected = true;
    public virtual void OnDeselect(PointerEvent e) => isSelected = false;
}
