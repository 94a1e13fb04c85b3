using Everglow.Engine.Animation;
using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>A button that reports while it is held.</summary>
public sealed class CustomButton : Component, IPointerDown, IPointerUp, IPointerExit, IPointerClick
{
    const int NoPointer = int.MinValue;

    public Animator? animator;
    public string normalState = "Normal", pressedState = "Pressed";

    string? normal, pressed;
    int pressPointerId = NoPointer;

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
        return animator.Has(state) ? state : animator.Has(state.ToLowerInvariant()) ? state.ToLowerInvariant() : null;
    }

    void Play(string? state)
    {
        if (state != null && animator is { IsRunning: true }) animator.Play(state, 0);
    }

    protected override void OnEnabled() => Play(normal);
    protected override void OnDisabled() => EndPress();

    protected override void OnUpdate()
    {
        if (IsPressed) OnPressed.Raise();
    }

    public void OnPointerDown(PointerEvent e)
    {
        if (IsPressed) return;
        pressPointerId = e.Id;
        Play(pressed);
        OnPressStart.Raise();
    }

    public void OnPointerUp(PointerEvent e) => EndPressOf(e);
    public void OnPointerExit(PointerEvent e) => EndPressOf(e);
    public void OnPointerClick(PointerEvent e) { }

    void EndPressOf(PointerEvent e)
    {
        if (e.Id == pressPointerId) EndPress();
    }

    void EndPress()
    {
        if (!IsPressed) return;
        pressPointerId = NoPointer;
        Play(normal);
        OnPressEnd.Raise();
    }
}
