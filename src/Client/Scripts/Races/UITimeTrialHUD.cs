using Everglow.Engine.Text;

namespace Everglow.Scripts;

/// <summary>The running clock of a race.</summary>
public sealed class UITimeTrialHUD : Component
{
    [Required] public TextLabel timeText = null!;
    [Required] public SceneObject VisibleGameObject = null!;
    int shown = -1;

    protected override void OnEnabled()
    {
        VisibleGameObject.IsActive = TimeTrialManager.IsRunning;
        Hear(TimeTrialManager.TrialStarted, _ => VisibleGameObject.IsActive = true);
        Hear(TimeTrialManager.TrialStopped, _ => VisibleGameObject.IsActive = false);
        Hear(TimeTrialManager.TrialFailed, _ => VisibleGameObject.IsActive = false);
    }

    protected override void OnUpdate()
    {
        if (!VisibleGameObject.IsActive) return;
        float time = TimeTrialManager.TimeRemaining ?? TimeTrialManager.ElapsedSinceStart;
        // The text is made only when it changes.
        int hundredths = (int)(time * 100);
        if (hundredths == shown) return;
        shown = hundredths;
        timeText.Text = TimeTrialManager.FormatTime(time);
    }
}
