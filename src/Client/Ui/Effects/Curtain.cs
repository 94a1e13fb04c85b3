using Everglow.Core.States;
using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Engine.Ui;
using Everglow.Ui.Windows;

namespace Everglow.Ui.Effects;

/// <summary>Keeps what was seen on the screen while the next thing is made ready behind it, and fades away then.</summary>
public sealed class Curtain : Component
{
    public const float Swift = 0.16f, Slow = 0.35f;
    const float LongestStep = 1 / 30f, LongestWait = 3;
    const int FramesToBeDrawn = 2, AboveOverlays = 33200;

    static Curtain? instance;

    Texture? picture;
    Func<bool>? isReady;
    float waited, left, seconds;
    int openedIn;

    /// <summary>Hides a change that happens right now.</summary>
    /// <param name="seconds">How long it takes to fade.</param>
    /// <param name="isReady">Until then it stays, if that does not take too long.</param>
    public static void Draw(float seconds = Swift, Func<bool>? isReady = null)
    {
        if (Screen.Photograph() is not { } picture) return;
        if (!instance.IsAlive())
        {
            var ground = new SceneObject("Curtain");
            ground.Add<UiRect>();
            var canvas = ground.Add<Canvas>();
            (canvas.Mode, canvas.SortingLayer, canvas.Order, canvas.TakesPointer) = (CanvasMode.Overlay, "UI", AboveOverlays, false);
            Scenes.Keep(ground);
            ground.Add<RawImage>().HitTarget = false;
            instance = ground.Add<Curtain>();
        }
        instance.isReady = isReady;
        instance.Show(picture, seconds);
    }

    void Show(Texture next, float time)
    {
        picture?.Destroy();
        var image = Object.Get<RawImage>()!;
        (image.Texture, image.Color) = (picture = next, Color.White);
        (waited, left, seconds, openedIn) = (0, time, time, Clock.Frame + FramesToBeDrawn);
    }

    /// <summary>There is nothing to see yet: no screen, or one that may be there before its loader is.</summary>
    bool IsEarly => StateManager.Instance?.stateMachine?.Current == null || UILoader.IsComing || isReady?.Invoke() == false;

    protected override void OnUpdate()
    {
        if (IsEarly && waited < LongestWait)
        {
            waited += Clock.UnscaledDelta;
            openedIn = Clock.Frame + FramesToBeDrawn;
        }
        if (Clock.Frame < openedIn) return;
        // Frames are long while something loads; the eye needs every step.
        left -= MathF.Min(Clock.UnscaledDelta, LongestStep);
        float share = MathF.Max(left / seconds, 0);
        Object.Get<RawImage>()!.Color = new(1, 1, 1, share * share * (3 - 2 * share));
        if (left <= 0) Object.Destroy();
    }

    protected override void OnDestroyed()
    {
        picture?.Destroy();
        if (instance == this) instance = null;
    }
}
