using Everglow.Engine.Platform;
using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>Shows a screenshot of the previous screen while the next one is prepared behind it.</summary>
/// <remarks>Then it gets dark, and light again: two places, or two pages, are never seen in each other.</remarks>
[LooksOnly]
public sealed class Curtain : Component
{
    public const float Swift = 0.16f, Slow = 0.35f;
    const float LongestStep = 1 / 30f, LongestWait = 3, LongestGuess = 1;
    const int FramesToBeDrawn = 2, AboveOverlays = 33200;

    static Curtain? instance;

    Canvas canvas = null!;
    RawImage image = null!;
    Func<bool>? isReady;
    float waited, seconds;
    /// <summary>How bright the screenshot still is, and how much it hides; from 1 to 0, one after the other.</summary>
    float light, cover;
    bool blends, showsLoader;
    int openedIn;

    /// <summary>Raised when nothing hides the screen any more.</summary>
    public static Signal Opened { get; } = new();

    /// <summary>Whether there is one, opaque or fading.</summary>
    public static bool IsDrawn => instance.IsAlive();

    /// <summary>Whether it hides everything now.</summary>
    public static bool IsShut => instance.OrNull() is { IsClosed: true };

    bool IsClosed => cover == 1;

    /// <summary>Hides a change that happens in this frame.</summary>
    /// <param name="seconds">How long it takes to open.</param>
    /// <param name="isReady">It stays until this returns true, or too much time has passed.</param>
    /// <param name="blends">Whether the place stays the same, so that the screenshot can fade without getting dark.</param>
    public static void Draw(float seconds = Swift, Func<bool>? isReady = null, bool blends = false)
    {
        var former = instance.OrNull();
        // A shut curtain hides this change too; a screenshot would only show the curtain, and takes long.
        if (former is { IsClosed: true })
        {
            former.Shut(seconds, isReady, blends && former.blends);
            return;
        }
        if (Screen.Photograph() is not { } picture) return;
        former?.Object.Destroy();
        instance = Hang();
        instance.image.Texture = picture;
        (instance.light, instance.showsLoader) = (1, UILoader.Instance is { IsSeen: true });
        instance.Shut(seconds, isReady, blends);
    }

    /// <summary>Only a background comes behind it, over which the screenshot may fade.</summary>
    public static void Blend() => instance.OrNull()?.blends = true;

    static Curtain Hang()
    {
        var ground = new SceneObject("Curtain");
        ground.Add<UiRect>();
        Scenes.Keep(ground);
        var curtain = ground.Add<Curtain>();
        (curtain.canvas, curtain.image) = (ground.Add<Canvas>(), ground.Add<RawImage>());
        ground.Add<Foremost>();
        curtain.canvas.Mode = CanvasMode.Overlay;
        curtain.canvas.SortingLayer = "UI";
        curtain.canvas.Order = AboveOverlays;
        curtain.canvas.TakesPointer = false;
        curtain.image.HitTarget = false;
        return curtain;
    }

    void Shut(float time, Func<bool>? until, bool fades)
    {
        (seconds, isReady, blends) = (time, until, fades);
        (cover, waited, openedIn) = (1, 0, Clock.Frame + FramesToBeDrawn);
    }

    /// <summary>Whether there is nothing to show yet: no screen, or one whose loader may not have appeared yet.</summary>
    bool IsEarly => StateManager.Instance?.stateMachine?.Current == null || UILoader.IsComing || isReady?.Invoke() == false;

    protected override void OnUpdate()
    {
        if (IsClosed && waited < (isReady == null ? LongestWait : LongestGuess) && IsEarly)
        {
            waited += Clock.UnscaledDelta;
            openedIn = Clock.Frame + FramesToBeDrawn;
        }
        if (Clock.Frame < openedIn) return;
        // Frames are long while something loads; without a limit the change would skip steps.
        float step = MathF.Min(Clock.UnscaledDelta, LongestStep) / seconds;
        // From one loader to the next, or to the same one, getting dark would only be a flicker.
        if (light == 1 && showsLoader && UILoader.Instance is { IsSeen: true }) blends = true;
        if (blends) cover -= step;
        else if (light > 0) light = MathF.Max(light - 2 * step, 0);
        else cover -= 2 * step;
        float bright = Smooth(light);
        image.Color = new(bright, bright, bright, Smooth(MathF.Max(cover, 0)));
        if (cover <= 0) Object.Destroy();
    }

    static float Smooth(float share) => share * share * (3 - 2 * share);

    protected override void OnDestroyed()
    {
        image.Texture?.Destroy();
        if (instance != this) return;
        instance = null;
        Opened.Raise();
    }
}
