using System.Numerics;
using Everglow.Engine.Animation;

namespace Everglow.Offers;

/// <summary>Lets something grow to its size when it comes into view.</summary>
public sealed class IAPPopIn : Component
{
    const float Stagger = 0.015f;

    public float from = 0.9f, duration = 0.3f, overshoot = 2.2f;

    Tween? growth;

    public bool IsPlaying => growth is { IsActive: true };

    /// <summary>One after the other.</summary>
    public static void Play(List<SceneObject> targets)
    {
        for (int i = 0; i < targets.Count; i++) (targets[i].Get<IAPPopIn>() ?? targets[i].Add<IAPPopIn>()).Begin(i * Stagger);
    }

    void Begin(float delay)
    {
        growth?.Kill();
        Transform.Scale = new(from, from, 1);
        growth = Tween.Scale(Transform, Vector3.One, duration).Ease(Ease.OutBack, overshoot).Delay(delay).Unscaled().Bind(this);
    }

    // A copy of something that was just growing begins with its full size.
    protected override void OnCreated() => Transform.Scale = Vector3.One;

    protected override void OnDisabled()
    {
        growth?.Kill();
        Transform.Scale = Vector3.One;
    }
}
