/*
 * Shakes one camera by adding tweened offsets to its transform only while it draws. Shake waits
 * for the delay, then StartShake picks the camera and builds tweens that do no more than write
 * positionOffset and rotationOffset. Camera.BeforeDraw adds these to the transform and
 * Camera.AfterDraw puts the saved values back, so code that moves the camera between frames, such
 * as CameraFollow, works from an unshaken position. Disabling the component ends a waiting shake
 * as well as a running one.
 */
using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;
using Everglow.Settings;

namespace Everglow.World;

/// <summary>A shake at a certain place, such as a cell that rumbles when it opens. The camera is only moved while it renders.</summary>
[ForArchives]
public sealed class CameraShakeTween : Component
{
    public enum CameraLookup { Any, Main, GameCamera, UICamera }
    public enum RandomnessMode { Full, Harmonic }

    const string GameCameraTag = "MainCamera", GameCameraName = "Main Camera", UICameraTag = "UICamera", UICameraName = "UI Camera";

    public CameraLookup findCamera = CameraLookup.GameCamera;
    /// <summary>Whether it shakes whenever it is enabled.</summary>
    public bool autoStart;
    public float delay, duration = 0.5f;
    public bool shakePosition = true, shakeRotation;
    public Vector3 positionStrength = new(0.5f, 0.5f, 0), rotationStrength = new(0, 0, 3);
    public int vibrato = 10;
    /// <summary>The largest change of direction between two steps, in degrees.</summary>
    public float randomness = 90;
    public RandomnessMode randomnessMode;
    public bool fadeOut = true, ignoreTimeScale;
    public Ease ease = Ease.Linear;

    Tween? pendingShake, shake;
    Camera? shakenCamera;
    /// <summary>
    /// The transform that is shifted at the moment; set by ApplyShake and emptied by RemoveShake.
    /// </summary>
    Transform? carrier;
    Vector3 positionOffset, rotationOffset, restPosition, restRotation;

    protected override void OnEnabled()
    {
        Hear(Camera.BeforeDraw, ApplyShake);
        Hear(Camera.AfterDraw, RemoveShake);
        if (autoStart) Shake();
    }

    protected override void OnDisabled()
    {
        KillPendingShake();
        StopShake();
    }

    /// <summary>Starts the shake, or restarts its delay, unless the player has turned screen shake off.</summary>
    [Bindable]
    public void Shake()
    {
        if (!IsRunning || !SettingsManager.ScreenShake) return;
        KillPendingShake();
        if (delay <= 0) StartShake();
        else pendingShake = Timed(Tween.After(delay, StartShake));
    }

    Tween Timed(Tween tween) => ignoreTimeScale ? tween.Unscaled() : tween;

    void StartShake()
    {
        pendingShake = null;
        StopShake();
        // The old shake is already stopped here, so with both kinds off, or no camera found,
        // nothing shakes any more.
        if (!shakePosition && !shakeRotation || FindCamera() is not { } camera) return;
        shakenCamera = camera;
        // Both tweens start at 0 of the sequence and so run side by side, with one handle to kill.
        var both = Tween.Sequence();
        if (shakePosition) both.Insert(0, Make(offset => positionOffset = offset, positionStrength));
        if (shakeRotation) both.Insert(0, Make(offset => rotationOffset = offset, rotationStrength));
        shake = Timed(both.Bind(camera));
        shake.Completed.Add(ClearShake);
    }

    /// <summary>
    /// A duration of 0 or less becomes 0.01 seconds, so that the tween has some length.
    /// </summary>
    Tween Make(Action<Vector3> set, Vector3 strength) =>
        Tween.Shake(set, strength, MathF.Max(duration, 0.01f), vibrato, randomness, fadeOut,
            randomnessMode == RandomnessMode.Harmonic).Ease(ease);

    void KillPendingShake()
    {
        pendingShake?.Kill();
        pendingShake = null;
    }

    void StopShake()
    {
        shake?.Kill();
        ClearShake();
    }

    /// <summary>
    /// Without a shakenCamera, ApplyShake passes over all cameras. The carrier is left alone, so a
    /// shake that ends during drawing is still undone by RemoveShake.
    /// </summary>
    void ClearShake() => (shake, shakenCamera, positionOffset, rotationOffset) = (null, null, default, default);

    void ApplyShake(Camera camera)
    {
        if (camera != shakenCamera) return;
        carrier = camera.Transform;
        (restPosition, restRotation) = (carrier.Position, carrier.Angles);
        (carrier.Position, carrier.Angles) = (restPosition + positionOffset, restRotation + rotationOffset);
    }

    void RemoveShake(Camera camera)
    {
        if (carrier != camera.Transform) return;
        (carrier.Position, carrier.Angles) = (restPosition, restRotation);
        carrier = null;
    }

    /// <summary>
    /// For the game camera, and for a value without a case of its own, the UI camera is found first
    /// and then excluded from the search by tag.
    /// </summary>
    Camera? FindCamera() => findCamera switch
    {
        CameraLookup.UICamera => FindCamera(UICameraTag, UICameraName),
        CameraLookup.Main => Camera.Main,
        CameraLookup.Any => Camera.Main ?? Scenes.First<Camera>(),
        _ => FindCamera(GameCameraTag, GameCameraName, FindCamera(UICameraTag, UICameraName)),
    };

    /// <summary>The first running camera with a tag, or else the one of that name.</summary>
    public static Camera? FindCamera(string tag, string name, Camera? exclude = null)
    {
        var all = new List<Camera>();
        Scenes.All(all);
        return all.Find(camera => camera.Object.Tag == tag && camera != exclude) ?? Scenes.Find(name)?.Get<Camera>();
    }
}
