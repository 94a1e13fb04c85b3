using Everglow.Engine.Animation;
using Everglow.Engine.Ui;

namespace Everglow.Toolbox;

/// <summary>Leads through an animation by hand: to any moment, or from one of its events to the next.</summary>
[ForArchives]
public sealed class Dialogger_CinemaController : Component
{
    public Animator? animator;
    /// <summary>Counts the seconds.</summary>
    public Slider? scrubberSlider;
    public Button? nextEventButton, previousEventButton;

    int currentEventIndex;

    Clip? currentClip => animator?.Current.Clip;

    protected override void OnCreated() => animator ??= Object.Get<Animator>();

    protected override void OnEnabled()
    {
        if (scrubberSlider != null) Hear(scrubberSlider.Changed, GoTo);
        if (nextEventButton != null) Hear(nextEventButton.Clicked, GoToNextEvent);
        if (previousEventButton != null) Hear(previousEventButton.Clicked, GoToPreviousEvent);
    }

    void GoTo(float seconds)
    {
        if (currentClip is { Length: > 0 } clip) animator!.Play(animator.Current.Name, seconds / clip.Length);
    }

    [Bindable] public void PlayAnimation() => SetSpeed(1);
    [Bindable] public void PauseAnimation() => SetSpeed(0);

    void SetSpeed(float speed)
    {
        if (animator != null) animator.Speed = speed;
    }

    void GoToNextEvent()
    {
        GoToEvent(currentEventIndex + 1);
        PauseAnimation();
    }

    void GoToPreviousEvent() => GoToEvent(currentEventIndex - 1);

    /// <param name="index">Before the first event is the first, behind the last one the last.</param>
    [Bindable]
    public void GoToEvent(int index)
    {
        if (currentClip?.Calls is not { Count: > 0 } events) return;
        currentEventIndex = Math.Clamp(index, 0, events.Count - 1);
        GoTo(events[currentEventIndex].Time);
    }
}
