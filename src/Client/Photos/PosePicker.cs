/*
 * Makes a button for each pose in the database, and a pressed button hands its pose to
 * PhotoPoses.SelectPose, which plays it.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Photos;

/// <summary>Fills the list of poses when it is first opened.</summary>
public sealed class PosePicker : Component
{
    [Required] public PhotoPoses poses = null!;
    [Required] public Template PoseButtonPrefab = null!;
    [Required] public Transform PosesHolder = null!;

    protected override void OnCreated() => LoadPoses();

    void LoadPoses()
    {
        // Buttons are made in the order of the list, so standing comes first and fallen second.
        foreach (var pose in poses.PosesDatabase.poses) PoseButtonPrefab.Instantiate(PosesHolder).Get<PoseButton>()?.Setup(pose, poses);
    }
}

/// <summary>Lets the hero's copy take its pose.</summary>
public sealed class PoseButton : Component
{
    [Required] public Image Icon = null!;
    [Required] public TextLabel Title = null!;

    /// <summary>
    /// Both are set together in Setup, so once poses is there, data is too; before that, Select
    /// does nothing.
    /// </summary>
    ScreenshotPosesDatabase.PoseData? data;
    PhotoPoses? poses;

    public void Setup(ScreenshotPosesDatabase.PoseData it, PhotoPoses owner)
    {
        (data, poses, Object.Name) = (it, owner, it.displayName);
        (Icon.Sprite, Title.Text) = (it.icon, it.displayName);
    }

    [Bindable] public void Select() => poses?.SelectPose(data!);
}
