/*
 * Plays, pauses and steps through the pose of the hero's copy. SelectPose sets
 * currentPoseAnimation and starts it, and the play and step methods restart it through PlayFrom,
 * at a share of the clip between 0 and 1. OnUpdate then repeats or ends a playing pose and keeps
 * the frame label current. Standing and fallen leave currentPoseAnimation null, so there is
 * nothing to play or step for them.
 */
using Everglow.Engine.Animation;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Figures;

namespace Everglow.Photos;

/// <summary>Lets the hero's copy take a pose, and stops it at any frame.</summary>
public sealed class PhotoPoses : Component
{
    /// <summary>
    /// Ten steps per second leave 0.1 s between two steps of a held button. LastFrame stays below 1
    /// because PoseFrame takes the share modulo 1, and 1 would count as frame 0.
    /// </summary>
    const float PoseStepsPerSecond = 10, LoopRestartThreshold = 0.92f, LastFrame = 0.999f;

    [Required] public ScreenshotModeManager mode = null!;
    [Required] public PhotoStandIns standIns = null!;
    [Required] public ScreenshotPosesDatabase PosesDatabase = null!;
    /// <summary>Shown for every pose but standing.</summary>
    [Required] public SceneObject PoseController = null!;
    [Required] public TextLabel PoseTitleText = null!, CurrentFrameText = null!;
    [Required] public Button PlayPoseButton = null!, PausePoseButton = null!, ForwardPoseButton = null!, BackwardPoseButton = null!;

    ScreenshotPosesDatabase.PoseData? selectedPose;
    PoseAnimation? currentPoseAnimation;
    bool posePlaying, poseLooping;
    float nextPoseStepTime;
    int lastShownFrame, lastShownTotal;

    /// <summary>
    /// The first two places of the list have a fixed meaning, so reordering it changes which poses
    /// count as standing and fallen. A shorter list gives null.
    /// </summary>
    ScreenshotPosesDatabase.PoseData? IdlePoseData => PosesDatabase.poses.ElementAtOrDefault(0);
    ScreenshotPosesDatabase.PoseData? DeadPoseData => PosesDatabase.poses.ElementAtOrDefault(1);

    /// <summary>Takes a pose, which repeats until the player stops it.</summary>
    public void SelectPose(ScreenshotPosesDatabase.PoseData pose)
    {
        mode.CloseAllPanels();
        selectedPose = pose;
        PoseTitleText.Text = pose.displayName;
        PoseController.IsActive = pose != IdlePoseData;
        ApplySelectedPose(pose);
    }

    /// <summary>Lets the copy just stand again.</summary>
    [Bindable]
    public void DeletePose()
    {
        if (IdlePoseData is { } idle) SelectPose(idle);
    }

    void ApplySelectedPose(ScreenshotPosesDatabase.PoseData pose)
    {
        // Title and controls are already set here; without a copy to animate, nothing plays.
        if (standIns.PlayerAnimationControl is not { } control) return;
        control.CancelAction();
        currentPoseAnimation = pose == IdlePoseData || pose == DeadPoseData ? null : new(pose.emote);
        // Who has fallen lies there.
        if (pose == DeadPoseData) control.Play(new PoseAnimation(pose.emote), 1);
        // A newly chosen pose repeats whatever its PlayLooped says; only LoopPose heeds that. With
        // no currentPoseAnimation this merely refreshes the buttons.
        Play(true);
    }

    /// <summary>Plays the pose from its beginning.</summary>
    [Bindable] public void LoopPose() => Play(selectedPose?.PlayLooped != false);

    void Play(bool looped)
    {
        posePlaying = currentPoseAnimation != null;
        poseLooping = looped;
        PlayFrom(0);
    }

    [Bindable]
    public void StopPose()
    {
        posePlaying = false;
        if (standIns.PlayerAnimator is { } animator) animator.Speed = 0;
        RefreshPoseControlButtons();
    }

    [Bindable] public void ForwardPose() => StepPose(1);
    [Bindable] public void BackwardPose() => StepPose(-1);

    /// <summary>Shows the next frame, or the one before. A control may call it in each frame in which it is held.</summary>
    void StepPose(int direction)
    {
        // Rejecting a total of 0 also keeps the modulo and the division below valid.
        if (posePlaying || Clock.Unscaled < nextPoseStepTime || TotalPoseFrames is not (> 0 and var total)) return;
        nextPoseStepTime = Clock.Unscaled + 1 / PoseStepsPerSecond;
        // Adding total wraps a step back from the first frame, and the half aims at the middle of
        // a frame, away from rounding at its edges. With 20 frames, back from 0 gives 19, so 19.5
        // / 20 = 0.975, which PoseFrame reads as 19 again.
        PlayFrom(((PoseFrame + direction + total) % total + 0.5f) / total);
        StopPose();
    }

    void PlayFrom(float share)
    {
        if (currentPoseAnimation != null && standIns.PlayerAnimationControl?.Play(currentPoseAnimation, share) == true)
            standIns.PlayerAnimator?.Advance(0);
        // Comes after playing, as the buttons depend on the length of the animator's current clip.
        RefreshPoseControlButtons();
    }

    /// <summary>
    /// A clip of 1.5 s at 12 frames per second has 18; without a pose or clip it is 0.
    /// </summary>
    int TotalPoseFrames => currentPoseAnimation != null && standIns.PlayerAnimator?.Current.Clip is { } clip
        ? Num.Round(clip.Length * clip.FrameRate) : 0;
    bool IsSingleFramePose => TotalPoseFrames <= 1;
    /// <summary>From 0.</summary>
    int PoseFrame => standIns.PlayerAnimator is { } animator ? (int)(animator.Current.Share % 1 * TotalPoseFrames) : 0;

    protected override void OnUpdate()
    {
        if (currentPoseAnimation == null || standIns.PlayerAnimator is not { } animator) return;
        if (posePlaying) UpdatePoseLoop(animator);
        RefreshCurrentFrameText();
    }

    void UpdatePoseLoop(Animator animator)
    {
        // A clip that repeats by itself has no seam to hide.
        bool isOver = animator.Current.Share >= LoopRestartThreshold && !(poseLooping && animator.Current.Loop);
        // Also goes on to replay when the control has meanwhile switched to another animation.
        if (!isOver && standIns.PlayerAnimationControl?.currentAnimation == currentPoseAnimation) return;
        // A pose that plays once is held at its end: with 20 frames, 0.999 gives 19.98, so frame
        // 19.
        PlayFrom(poseLooping ? 0 : LastFrame);
        if (!poseLooping) StopPose();
    }

    void RefreshPoseControlButtons()
    {
        PlayPoseButton.Object.IsActive = !IsSingleFramePose && !posePlaying;
        PausePoseButton.Object.IsActive = !IsSingleFramePose && posePlaying;
        ForwardPoseButton.Interactable = BackwardPoseButton.Interactable = currentPoseAnimation != null && !posePlaying;
        RefreshCurrentFrameText();
    }

    void RefreshCurrentFrameText()
    {
        int total = TotalPoseFrames;
        int frame = total == 0 ? 0 : PoseFrame + 1;
        // Called in each frame, so the text is only built anew when a number changes.
        if (frame == lastShownFrame && total == lastShownTotal) return;
        (lastShownFrame, lastShownTotal) = (frame, total);
        CurrentFrameText.Text = total == 0 ? "" : $"{frame} / {total}";
    }
}
