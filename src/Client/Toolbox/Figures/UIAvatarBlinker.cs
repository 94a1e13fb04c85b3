/*
 * Triggers "blink" from the fixed step once the deadline has passed, sets the next deadline and
 * draws another interval between 4 and 10 that differs from the last one.
 */
using Everglow.Engine.Animation;

namespace Everglow.Toolbox;

/// <summary>Lets a portrait blink at irregular intervals.</summary>
[ForArchives]
public sealed class UIAvatarBlinker : Component
{
    const float Least = 4, Most = 10;

    public Animator? animator;
    public float blinkEyeRate, previousBlinkEyeRate, blinkEyeTime;

    protected override void OnStart() => animator = Object.Get<Animator>();
    protected override void OnFixedStep() => blink();

    void blink()
    {
        if (Clock.Now <= blinkEyeTime) return;
        previousBlinkEyeRate = blinkEyeRate;
        // The interval used here was drawn at the previous blink.
        blinkEyeTime = Clock.Now + blinkEyeRate;
        animator?.Trigger("blink");
        while (blinkEyeRate == previousBlinkEyeRate) blinkEyeRate = Least + Random.Shared.NextSingle() * (Most - Least);
    }
}
