using Everglow.Audio;
using Everglow.Engine.Animation;
using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.World;

/// <summary>Plays the sounds of the player's own steps, by the ground of the cell.</summary>
public sealed class Footsteps : Component
{
    /// <summary>When a foot touches the ground, as a share of a step.</summary>
    const float Landing = 0.12f;
    static readonly int Running = Animator.Hash("Run"), Walking = Animator.Hash("Walk");
    int? last;

    protected override void OnLateUpdate()
    {
        var state = Entity.mainPlayer is { isMonTransformed: false } hero && hero.avt?.getAnimator().OrNull() is { } figure
            ? figure.Current : default;
        int? now = state.Hash == Running || state.Hash == Walking ? (int)MathF.Floor(state.Share * 2 - Landing) : null;
        if (now != last && now != null && last != null) AudioManager.Play(Area.currentArea.OrNull()?.CurrentCell?.stepSound);
        last = now;
    }
}
