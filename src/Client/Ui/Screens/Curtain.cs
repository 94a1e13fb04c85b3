using Everglow.Engine.Platform;
using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>Shows a screenshot of the previous screen while the next one is prepared behind it, and then fades out.</summary>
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
    float waited, left, seconds;
    int openedIn;

    /// <summary>Whether there is one, opaque or fading.</summary>
    public static bool IsDrawn => instance.IsAlive();

    /// <summary>Whether it hides everything now.</summary>
    public static bool IsShut => instance.OrNull() is { IsClosed: true };

    bool IsClosed => image.Color.A == 1;

    /// <summary>Hides a change that happens in this frame.</summary>
    /// <param name="seconds">How long it takes to fade out.</param>
    /// <param name="isReady">It stays until this returns true, or too much time has passed.</param>
    public static void Draw(float seconds = Swift, Func<bool>? isReady = null)
    {
        var former = instance.OrNull();
        // A shut curtain hides this change too; a screenshot would only show the curtain, and takes long.
        if (former is { IsClosed: true })
        {
            former.Shut(seconds, isReady);
            return;
        }
        // One that is already fading is not part of the new screenshot, and goes on fading over it.
        if (former != null) former.canvas.Enabled = false;
        var picture = Screen.Photograph();
        if (former != null) former.canvas.Enabled = true;
        if (picture == null) return;
        instance = Hang(former == null ? AboveOverlays : former.canvas.Order - 1);
        instance.image.Texture = picture;
        instance.Shut(seconds, isReady);
    }

    static Curtain Hang(int order)
    {
        var ground = new SceneObject("Curtain");
        ground.Add<UiRect>();
        Scenes.Keep(ground);
        var curtain = ground.Add<Curtain>();
        (curtain.canvas, curtain.image) = (ground.Add<Canvas>(), ground.Add<RawImage>());
        ground.Add<Foremost>();
        curtain.canvas.Mode = CanvasMode.Overlay;
        curtain.canvas.SortingLayer = "UI";
        curtain.canvas.Order = order;
        curtain.canvas.TakesPointer = false;
        curtain.image.HitTarget = false;
        return curtain;
    }

    void Shut(float time, Func<bool>? until)
    {
        (left, seconds, isReady) = (time, time, until);
        (waited, openedIn) = (0, Clock.Frame + FramesToBeDrawn);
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
        // Frames are long while something loads; without a limit the fade would skip steps.
        left -= MathF.Min(Clock.UnscaledDelta, LongestStep);
        float share = MathF.Max(left / seconds, 0);
        image.Color = new(1, 1, 1, share * share * (3 - 2 * share));
        if (left <= 0) Object.Destroy();
    }

    protected override void OnDestroyed()
    {
        image.Texture?.Destroy();
        if (instance == this) instance = null;
    }
}
