using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>Keeps what was seen on the screen while the next thing is made ready behind it, and fades away then.</summary>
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

    /// <summary>Whether one is there, closed or fading.</summary>
    public static bool IsDrawn => instance.IsAlive();

    /// <summary>Whether one hides everything now.</summary>
    public static bool IsShut => instance.OrNull() is { IsClosed: true };

    bool IsClosed => image.Color.A == 1;

    /// <summary>Hides a change that happens right now.</summary>
    /// <param name="seconds">How long it takes to fade.</param>
    /// <param name="isReady">Until then it stays, if that does not take too long.</param>
    public static void Draw(float seconds = Swift, Func<bool>? isReady = null)
    {
        var former = instance.OrNull();
        // What is half gone goes on fading over the next one.
        if (former is { IsClosed: false }) former.canvas.Enabled = false;
        var picture = Screen.Photograph();
        if (former is { IsClosed: false }) former.canvas.Enabled = true;
        if (picture == null) return;
        if (former is not { IsClosed: true }) instance = Hang(former == null ? AboveOverlays : former.canvas.Order - 1);
        instance!.isReady = isReady;
        instance.Show(picture, seconds);
    }

    static Curtain Hang(int order)
    {
        var ground = new SceneObject("Curtain");
        ground.Add<UiRect>();
        Scenes.Keep(ground);
        var curtain = ground.Add<Curtain>();
        (curtain.canvas, curtain.image) = (ground.Add<Canvas>(), ground.Add<RawImage>());
        (curtain.canvas.Mode, curtain.canvas.SortingLayer, curtain.canvas.Order, curtain.canvas.TakesPointer) = (CanvasMode.Overlay, "UI", order, false);
        curtain.image.HitTarget = false;
        return curtain;
    }

    void Show(Texture picture, float time)
    {
        image.Texture?.Destroy();
        (image.Texture, image.Color) = (picture, Color.White);
        (waited, left, seconds, openedIn) = (0, time, time, Clock.Frame + FramesToBeDrawn);
    }

    /// <summary>There is nothing to see yet: no screen, or one that may be there before its loader is.</summary>
    bool IsEarly => StateManager.Instance?.stateMachine?.Current == null || UILoader.IsComing || isReady?.Invoke() == false;

    protected override void OnUpdate()
    {
        if (IsClosed && waited < (isReady == null ? LongestWait : LongestGuess) && IsEarly)
        {
            waited += Clock.UnscaledDelta;
            openedIn = Clock.Frame + FramesToBeDrawn;
        }
        if (Clock.Frame < openedIn) return;
        // Frames are long while something loads; the eye needs every step.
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
