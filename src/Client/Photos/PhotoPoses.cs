using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Figures;

namespace Everglow.Photos;

/// <summary>Lets the hero's copy take a pose, and stops it at any frame.</summary>
public sealed class PhotoPoses : Component
{
    const string Idle = "Idle", Dead = "Die";
    const float StepTime = 0.1f, LoopRestartThreshold = 0.92f;

    [Required] public ScreenshotModeManager mode = null!;
    [Required] public PhotoStandIns standIns = null!;
    /// <summary>Shown for every pose but standing.</summary>
    [Required] public SceneObject poseController = null!;
    [Required] public TextLabel title = null!, frameText = null!;
    [Required] public Button play = null!, pause = null!, forward = null!, backward = null!;

    PoseAnimation? pose;
    bool isPlaying;
    float nextStep;
    (int Frame, int Total) shown;

    /// <summary>Takes a pose, which repeats until the player stops it.</summary>
    /// <param name="name">For the player.</param>
    /// <param name="state">The state of the figure's animator.</param>
    public void SelectPose(string name, string state)
    {
        mode.CloseAllPanels();
        if (standIns.PlayerAnimationControl is not { } control) return;
        title.Text = name;
        poseController.IsActive = state != Idle;
        control.CancelAction();
        pose = state is Idle or Dead ? null : new(state);
        // Who has fallen lies there.
        if (state == Dead) control.Play(new PoseAnimation(state), 1);
        LoopPose();
    }

    [Bindable]
    public void LoopPose()
    {
        isPlaying = pose != null;
        Play(0);
    }

    [Bindable]
    public void StopPose()
    {
        isPlaying = false;
        if (standIns.PlayerAnimator is { } animator) animator.Speed = 0;
        Refresh();
    }

    [Bindable] public void ForwardPose() => StepPose(1);
    [Bindable] public void BackwardPose() => StepPose(-1);

    /// <summary>Shows the next frame, or the one before. A control may call it in each frame in which it is held.</summary>
    void StepPose(int direction)
    {
        if (isPlaying || Clock.Unscaled < nextStep || TotalPoseFrames is not (> 0 and var total)) return;
        nextStep = Clock.Unscaled + StepTime;
        Play(((PoseFrame + direction + total) % total + 0.5f) / total);
        StopPose();
    }

    void Play(float from)
    {
        if (pose != null && standIns.PlayerAnimationControl is { } control && control.Play(pose, from)) standIns.PlayerAnimator?.Advance(0);
        Refresh();
    }

    int TotalPoseFrames => pose != null && standIns.PlayerAnimator?.Current.Clip is { } clip ? Num.Round(clip.Length * clip.FrameRate) : 0;
    /// <summary>From 0.</summary>
    int PoseFrame => standIns.PlayerAnimator is { } animator ? (int)(animator.Current.Share % 1 * TotalPoseFrames) : 0;

    protected override void OnUpdate()
    {
        if (pose == null || standIns.PlayerAnimator is not { } animator) return;
        // A clip that repeats by itself has no seam to hide.
        bool isOver = animator.Current is { Loop: false, Share: >= LoopRestartThreshold };
        if (isPlaying && (isOver || standIns.PlayerAnimationControl?.currentAnimation != pose)) Play(0);
        ShowFrame();
    }

    void Refresh()
    {
        bool hasFrames = TotalPoseFrames > 1;
        (play.Object.IsActive, pause.Object.IsActive) = (hasFrames && !isPlaying, hasFrames && isPlaying);
        forward.Interactable = backward.Interactable = pose != null && !isPlaying;
        ShowFrame();
    }

    void ShowFrame()
    {
        int total = TotalPoseFrames;
        var now = (total == 0 ? 0 : PoseFrame + 1, total);
        if (now == shown) return;
        shown = now;
        frameText.Text = total == 0 ? "" : $"{shown.Frame} / {total}";
    }
}

/// <summary>A pose to choose. Its name is that of its tile.</summary>
public sealed class PoseButton : Component
{
    /// <summary>The state of the figure's animator.</summary>
    public string emote = "";

    protected override void OnCreated() => Object.Get<Button>()!.Clicked.Add(
        () => ScreenshotModeManager.Instance?.Object.Get<PhotoPoses>()?.SelectPose(Object.Find("Title")!.Get<TextLabel>()!.Text, emote));
}
