/*
 * Turns text commands from a clip into calls on the listed animators, found by index or by object
 * name.
 */
using Everglow.Engine.Animation;

namespace Everglow.Toolbox;

/// <summary>Lets a clip start and stop other animators below this object.</summary>
[ForArchives]
public sealed class AnimatorEventController : Component
{
    public List<Animator> animators = [];

    /// <summary>Plays a state: the number or the name of an animator, a comma, the state.</summary>
    [Bindable]
    public void PlayAnimatorAnimation(string animationCommand)
    {
        // "2,Open" plays Open on animators[2], and "Door,Open" on the animator whose object is
        // named Door. Without a comma nothing happens; text after a second comma is ignored.
        string[] parts = animationCommand.Split(',');
        if (parts.Length < 2 || Find(parts[0]) is not { } found) return;
        // Climbs from the animator towards this object, which is itself left alone, and switches
        // on inactive parents until the animator's object is active in the scene.
        for (var it = found.Object; it != null && it != Object && !found.Object.IsActiveInScene; it = it.Transform.Parent?.Object)
        {
            if (it.IsActive) continue;
            it.IsActive = true;
            Log.Warning($"Activating {it.Name} for animation call {animationCommand}");
        }
        found.Enabled = true;
        found.Play(parts[1], 0);
    }

    [Bindable]
    public void StopAnimatorAnimation(string GOName)
    {
        if (Find(GOName) is { } found) found.Enabled = false;
    }

    /// <summary>
    /// Text that parses as a whole number is taken as an index, so an object named 3 cannot be
    /// reached by name through here.
    /// </summary>
    Animator? Find(string which) =>
        int.TryParse(which, NumberStyles.AllowLeadingSign, null, out int index) ? GetAnimatorByIndex(index) : GetAnimator(which);
    public Animator? GetAnimatorByIndex(int index) => index >= 0 && index < animators.Count ? animators[index] : null;
    public Animator? GetAnimator(string GOName) => animators.Find(it => it.Object.Name == GOName);
}
