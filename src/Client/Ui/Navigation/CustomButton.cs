/*
 * Tracks one press at a time by its pointer id and raises signals at its start, in each update and
 * at its end. A release only marks the press as over if the shortest time has not passed; OnUpdate
 * then ends it. Presses led by keys or a controller last until submit is no longer held.
 */
using Everglow.Engine.Animation;
using Everglow.Engine.Input;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Ui;

/// <summary>A button that reports while it is held.</summary>
[ForArchives]
public sealed class CustomButton : Component, IPointerDown, IPointerUp, IPointerExit, IPointerClick, ISubmit
{
    const int NoPointer = int.MinValue;

    public Animator? animator;
    public string normalState = "Normal", pressedState = "Pressed";
    /// <summary>How long a press lasts at least, in seconds, so that a tap or a key also does something.</summary>
    public float shortest;

    string? normal, pressed;
    int pressPointerId = NoPointer;
    /// <summary>
    /// isReleased means that the release has come but the press may still be waiting for its
    /// shortest time. isLed means that submit holds it, not a pointer.
    /// </summary>
    bool isReleased, isLed;
    float pressedAt;

    public Signal OnPressStart { get; } = new();
    /// <summary>Raised in every frame while it is held.</summary>
    public Signal OnPressed { get; } = new();
    public Signal OnPressEnd { get; } = new();
    public bool IsPressed => pressPointerId != NoPointer;

    protected override void OnCreated()
    {
        animator ??= Object.Get<Animator>();
        (normal, pressed) = (Resolve(normalState), Resolve(pressedState));
    }

    string? Resolve(string state)
    {
        if (animator == null || state == "") return null;
        // Tries the name as given, then in lower case; null makes Play do nothing.
        return animator.Has(state) ? state : animator.Has(state.ToLowerInvariant()) ? state.ToLowerInvariant() : null;
    }

    void Play(string? state)
    {
        if (state != null && animator is { IsRunning: true }) animator.Play(state, 0);
    }

    protected override void OnEnabled() => Play(normal);
    /// <summary>
    /// Ends a press at once, even before its shortest time, so that listeners still get OnPressEnd.
    /// </summary>
    protected override void OnDisabled() => EndPress();

    protected override void OnUpdate()
    {
        if (!IsPressed) return;
        OnPressed.Raise();
        isReleased |= isLed && !IsSubmitHeld;
        if (isReleased && Clock.Unscaled - pressedAt >= shortest) EndPress();
    }

    public void OnPointerDown(PointerEvent e)
    {
        // A second pointer is ignored while the first holds, but a press that is only waiting out
        // its time gives way to a new one.
        if (IsPressed && !isReleased) return;
        (pressPointerId, isReleased, isLed, pressedAt) = (e.Id, false, false, Clock.Unscaled);
        Play(pressed);
        OnPressStart.Raise();
    }

    public void OnPointerUp(PointerEvent e)
    {
        // Keys and controllers send the whole click at once, but hold the button as long as the pointer would.
        isLed = UIGamepadNav.Pressed != null && IsSubmitHeld;
        if (!isLed) EndPressOf(e);
    }

    static bool IsSubmitHeld => GameInput.Instance is { UISubmitHeld: true } || InputManager.KeyHeld(Key.Enter);

    public void OnPointerExit(PointerEvent e) => EndPressOf(e);
    public void OnPointerClick(PointerEvent e) { }

    public void OnSubmit(PointerEvent e)
    {
        OnPointerDown(e);
        isLed = IsSubmitHeld;
        if (!isLed) EndPressOf(e);
    }

    void EndPressOf(PointerEvent e)
    {
        if (e.Id != pressPointerId) return;
        isReleased = true;
        // With shortest at 0.2, a tap of 0.05 seconds stays pressed here and is ended by OnUpdate
        // once 0.2 have passed.
        if (Clock.Unscaled - pressedAt >= shortest) EndPress();
    }

    void EndPress()
    {
        if (!IsPressed) return;
        // Cleared before the signal, so a handler that disables the button does not end the press
        // twice.
        pressPointerId = NoPointer;
        Play(normal);
        OnPressEnd.Raise();
    }
}
