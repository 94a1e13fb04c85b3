/*
 * Moves the camera by a random offset that dies down until the time given to Shake has run out.
 * The offset goes to the CameraFollow on the same object, which adds it when it places the camera;
 * without one, this transform is moved. The first update of a shake only records the resting
 * offset, and later ones scatter around it.
 */
using System.Numerics;
using Everglow.Settings;

namespace Everglow.World;

/// <summary>Shakes the game's camera, unless the player has switched that off.</summary>
[RunOrder(-80)]
public sealed class UICameraShake : Component
{
    const float Settling = 5;

    public static UICameraShake? instance { get; private set; }

    /// <summary>Whether the camera returns to where it was.</summary>
    public bool repo = true;

    CameraFollow? cf;
    Vector3 shakeor;
    float shaketime = -1, shakeIntensity;
    bool shakecheck;

    protected override void OnCreated() => (instance, cf) = (this, Object.Get<CameraFollow>());

    protected override void OnDestroyed()
    {
        if (instance == this) instance = null;
    }

    /// <summary>Starts to shake; a new shake replaces the present one.</summary>
    public void Shake(float shakepower, float shakeduration)
    {
        if (SettingsManager.ScreenShake) (shaketime, shakeIntensity) = (shakeduration, shakepower);
    }

    Vector3 Offset
    {
        get => cf != null ? cf.ShakeOffset : Transform.Position;
        set
        {
            if (cf != null) cf.ShakeOffset = value;
            else Transform.Position = value;
        }
    }

    protected override void OnLateUpdate()
    {
        if (shaketime >= 0)
        {
            // A new shake during an old one keeps the recorded offset, so a shaken position is not
            // taken for the resting one.
            if (!shakecheck) (shakeor, shakecheck) = (Offset, true);
            else
            {
                // With frames of 0.02 seconds a tenth is lost each time, 10 to 9 to 8.1. The clamp
                // keeps a long frame from turning the strength negative.
                shakeIntensity -= shakeIntensity * Math.Clamp(Clock.Delta * Settling, 0, 1);
                var (sin, cos) = MathF.SinCos(Random.Shared.NextSingle() * MathF.Tau);
                // The square root spreads the points evenly over the disc; without it they would
                // crowd at the centre.
                float far = MathF.Sqrt(Random.Shared.NextSingle()) * shakeIntensity;
                Offset = shakeor + new Vector3(cos * far, sin * far, 0);
                shaketime -= Clock.Delta;
            }
        }
        if (shaketime >= 0 || !shakecheck) return;
        if (repo) Offset = shakeor;
        shakecheck = false;
    }
}
