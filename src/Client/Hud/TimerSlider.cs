using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;

namespace Everglow.Hud;

/// <summary>A progress bar for something that takes some time.</summary>
/// <remarks>It is cancelled when the player walks away or dies, or its target is gone.</remarks>
public sealed class TimerSlider : Component
{
    [Required] public Slider slider = null!;
    [Required] public TextLabel textLabel = null!;
    public bool movementCancel = true;

    Action? OnComplete;
    SceneObject? caller;
    MovementController? playerMover;
    float endTime = 3, elapsedTime;
    int shown = -1;

    /// <summary>The present one, or null.</summary>
    public static TimerSlider? Instance { get => field.OrNull(); private set; }

    /// <summary>Whether the player is busy with this.</summary>
    public static bool IsAt(SceneObject target) => Instance?.caller == target;

    /// <summary>Starts it; one that is already running is cancelled.</summary>
    public static void Spawn(Action action, float time, SceneObject target)
    {
        Instance?.Die();
        if (Templates.Make("UI/UITimerSlider")?.Get<TimerSlider>() is not { } made) return;
        Instance = made;
        made.OnComplete = action;
        made.endTime = time;
        made.caller = target;
        made.playerMover = Entity.mainPlayer?.eGO.OrNull()?.Get<MovementController>();
        made.Show();
    }

    protected override void OnUpdate()
    {
        if (!caller.IsAlive() || Entity.mainPlayer is { currentState: Entity.State.Dead }
            || movementCancel && playerMover.OrNull() is { IsMoving: true })
        {
            Die();
            return;
        }
        elapsedTime += Clock.Delta;
        Show();
        if (elapsedTime < endTime) return;
        var done = OnComplete;
        Die();
        done?.Invoke();
    }

    void Show()
    {
        slider.Value = endTime <= 0 ? 1 : MathF.Min(elapsedTime / endTime, 1);
        int percent = (int)Num.Round(slider.Value * 100);
        if (percent == shown) return;
        shown = percent;
        textLabel.Text = percent.ToString() + "%";
    }

    public void Die()
    {
        OnComplete = null;
        Object.DestroyNow();
    }
}
