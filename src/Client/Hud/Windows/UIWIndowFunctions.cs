using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Hud;

/// <summary>What a window does to the rest of the game: it stops the player, hides the joystick and darkens the screen.</summary>
public sealed class UIWIndowFunctions : Component, IDarkens
{
    const float CloseDelay = 0.02f;

    public bool stopwalk = true, hideVD = true, darkenScreen = true, moveToWindowList, hideTargetPanel;
    /// <summary>Slides the window in; the rest of the game is affected only once that begins.</summary>
    public UIMovementTransform? umt;
    /// <summary>Covers the screen behind a dialog that has no dark background of its own.</summary>
    public SceneObject? dim;

    bool IDarkens.Darkens { set => darkenScreen = value; }

    /// <summary>Open windows that cover the target's panel.</summary>
    [PerVisit] static readonly HashSet<UIWIndowFunctions> covering = [];
    /// <summary>Open windows behind which the game is dark. One that replaces another keeps it so.</summary>
    [PerVisit] static readonly HashSet<UIWIndowFunctions> darkening = [];
    UIFader? uf;
    float selfDestructTimer;
    bool selfDestructCalled, delayedStartCheck, hasDarkened;

    protected override void OnCreated()
    {
        uf = Scenes.First<UIFader>();
        if (umt == null) Begin();
        if (moveToWindowList && Landmarks.WindowList is { } list) Transform.SetParent(list.Transform, false);
    }

    void Begin()
    {
        if (stopwalk) Entity.mainPlayer?.StopWalking();
        if (!hideTargetPanel || HUDCanvas.instance is not { } hud) return;
        covering.Add(this);
        hud.windowIsOpen = true;
    }

    protected override void OnEnabled()
    {
        if (hideVD) this.Hold(Held.Joystick);
    }

    protected override void OnStart()
    {
        if (dim.IsAlive()) dim.IsActive = darkenScreen;
    }

    protected override void OnUpdate()
    {
        if (umt != null && !delayedStartCheck && umt.startDelay < 1)
        {
            delayedStartCheck = true;
            Begin();
        }
        if (!selfDestructCalled) return;
        selfDestructTimer -= Clock.Delta;
        if (selfDestructTimer <= 0) Object.Destroy();
    }

    protected override void OnDisabled()
    {
        if (hasDarkened) Lighten();                // however the window was closed
    }

    protected override void OnDestroyed() => StopCovering();

    void StopCovering()
    {
        if (covering.Remove(this) && HUDCanvas.instance is { } hud) hud.windowIsOpen = covering.Count > 0;
    }

    /// <summary>Closes the window, in its own way if it has one, else a moment later.</summary>
    [Bindable]
    public void CloseClicked()
    {
        if (Object.Get<UIWindow>() != null)
        {
            GameWindows.Close(Object);
            return;
        }
        (selfDestructCalled, selfDestructTimer) = (true, CloseDelay);
        StopCovering();
    }

    [Bindable]
    public void Darken()
    {
        uf = uf.OrNull() ?? Scenes.First<UIFader>();
        if (!darkenScreen || uf == null) return;
        hasDarkened = true;
        darkening.Add(this);
        uf.FadeIn(0);
    }

    [Bindable]
    public void Lighten()
    {
        uf = uf.OrNull() ?? Scenes.First<UIFader>();
        hasDarkened = false;
        darkening.Remove(this);
        if (darkening.Count == 0) uf?.FadeOut(0);
    }
}
