using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities.Movement;

namespace Everglow.Hud;

/// <summary>Shows how far something is that takes a moment. Whoever walks away gives up.</summary>
public sealed class TimerSlider : Component
{
    [Required] public Slider slider = null!;
    public TextLabel? textLabel;
    public bool movementCancel = true;
    [CodeOnly] public float endTime = 3;
    [CodeOnly] public Action? OnComplete;

    SceneObject? caller;
    MovementController? playerMover;

    /// <summary>The one that runs, or none.</summary>
    public static TimerSlider? Instance { get => field.OrNull(); private set; }
    [CodeOnly] public float elapsedTime { get; private set; }

    /// <summary>Begins to wait; what was waited for before is over.</summary>
    /// <param name="action">Done at the end, if what it is done to is still there.</param>
    public static void Spawn(Action action, float time, SceneObject target)
    {
        Instance?.Die();
        if (Templates.Make("UI/UITimerSlider")?.Get<TimerSlider>() is not { } made) return;
        (made.endTime, made.OnComplete, made.caller, made.playerMover) = (time, action, target, Entity.mainPlayer?.eGO.OrNull()?.Get<MovementController>());
        Instance = made;
    }

    protected override void OnUpdate()
    {
        if (!caller.IsAlive() || movementCancel && playerMover.OrNull() is { IsMoving: true })
        {
            Die();
            return;
        }
        slider.Value = endTime <= 0 ? 1 : Num.Clamp01(elapsedTime / endTime);
        if (textLabel != null) textLabel.Text = $"{Num.Round(slider.Value * 100)}%";
        elapsedTime += Clock.Delta;
        if (elapsedTime < endTime) return;
        var done = OnComplete;
        Die();
        done?.Invoke();
    }

    public void Die()
    {
        OnComplete = null;
        if (Instance == this) Instance = null;
        Object.DestroyNow();
    }
}
