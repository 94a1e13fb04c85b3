using Everglow.Engine.Graphics;
using Everglow.Ui;

namespace Everglow.Fight;

/// <summary>Destroys its object after some time.</summary>
[ForArchives]
public sealed class TimedKill : Component
{
    public float seconds = 3;
    /// <summary>First waits until it is outside the camera's view.</summary>
    public bool offscreenFirst;

    static readonly List<Renderer> drawn = [];

    /// <summary>How long an effect can be seen: until its last particle is gone.</summary>
    /// <param name="most">The maximum, also for an effect that never ends by itself.</param>
    public static float Seen(SceneObject it, float most = 3)
    {
        drawn.Clear();
        it.GetAllBelow(drawn, true);
        float longest = 0;
        foreach (var part in drawn)
        {
            if (part is not ParticleSystem { Loop: false } dust) return most;
            longest = MathF.Max(longest, (dust.Delay.Y + dust.Duration + dust.Lifetime.Y) / MathF.Max(dust.TimeScale, 0.01f));
        }
        return longest > 0 ? MathF.Min(longest, most) : most;
    }

    /// <summary>Destroys an object after that time, or when its effect has ended, unless it has its own limit.</summary>
    public static TimedKill Ensure(SceneObject it, float? seconds = null)
    {
        if (it.Get<TimedKill>() is { } own)
        {
            if (seconds is { } wanted) own.seconds = wanted;
            return own;
        }
        var added = it.Add<TimedKill>();
        added.seconds = seconds ?? Seen(it, added.seconds);
        return added;
    }

    protected override void OnStart() => Run(TimeToDie());

    IEnumerator<Wait> TimeToDie()
    {
        yield return Wait.Seconds(seconds);
        closeClicked();
    }

    /// <summary>Destroys it now.</summary>
    [Bindable]
    public void closeClicked()
    {
        if (offscreenFirst && Object.Get<UIMovementTransform>() is { } slide) Run(SlideOut(slide));
        else Object.Destroy();
    }

    IEnumerator<Wait> SlideOut(UIMovementTransform slide)
    {
        offscreenFirst = false;
        slide.pos = 1;
        slide.moveTime = slide.usualMoveTime;
        yield return Wait.Seconds(0.22f);
        Object.Destroy();
    }
}
