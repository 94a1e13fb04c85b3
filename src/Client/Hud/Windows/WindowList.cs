using Everglow.Engine.Ui;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Hud;

/// <summary>Registers and places every new window, and hides an open dialog popup while a window covers it.</summary>
public sealed class WindowList : Component
{
    const float RightMargin = 50;

    static readonly Dictionary<VynWindow, Apop> hiddenApopFor = [];
    static WindowList? _instance;

    readonly HashSet<VynWindow> windows = [];

    public static WindowList? Instance => _instance.OrNull();

    protected override void OnStart()
    {
        _instance = this;
        if (Util.GetAspectRatio() == "1:1" && Object.Get<CanvasScaler>() is { } scaler) scaler.Match = 0.5f;
        Layout.Now((UiRect)Transform);
        UIWindow.WinAdded.Add(windowAdded);
        UIWindow.WinRemoved.Add(windowRemoved);
    }

    protected override void OnDestroyed()
    {
        UIWindow.WinAdded.Remove(windowAdded);
        UIWindow.WinRemoved.Remove(windowRemoved);
        if (_instance == this) _instance = null;
    }

    static bool IsGone(VynWindow window) => window is Lifetime it && !it.IsAlive();

    void windowAdded(VynWindow window)
    {
        windows.RemoveWhere(IsGone);
        foreach (var (covering, apop) in hiddenApopFor)
            if (IsGone(covering) || !apop.IsAlive()) hiddenApopFor.Remove(covering);
        if (!windows.Add(window)) return;
        if (Object.Find("SafeArea") is { } safeArea) window.setParent(safeArea.Transform);
        // The page of a quest, and that of an item beside it, are part of the talk.
        if (window is UIWindow { CentreOnScreen: true }
            || UIQuestDetail.Instance != null && window is UIWindow { place: WindowPlace.Right })
            return;
        if (Game.currentApop.OrNull() is Apop open)
        {
            hiddenApopFor[window] = open;
            open.SuspendForWindow(window);
        }
        // A list leaves the space to its right to the page of what is chosen in it.
        if (!IsList(window) && window is Component { Transform: UiRect rect } && Landmarks.WindowBand != null && !Slides(rect.Object))
            PinRight(rect);
    }

    static bool Slides(SceneObject it) => it.Get<UIMovementTransform>() is { Enabled: true, disabled: false };

    /// <summary>Moves it to the right, so that the middle is free for the popup's panels.</summary>
    static void PinRight(UiRect rect)
    {
        if (!Num.Near(rect.AnchorMin.X, rect.AnchorMax.X)) return;
        rect.AnchorMin = rect.AnchorMin with { X = 1 };
        rect.AnchorMax = rect.AnchorMax with { X = 1 };
        rect.Pivot = rect.Pivot with { X = 1 };
        rect.Place = rect.Place with { X = -RightMargin };
    }

    static bool IsList(VynWindow window) => window is UIWindow { place: WindowPlace.Left };

    void windowRemoved(VynWindow window)
    {
        windows.Remove(window);
        if (IsList(window) && !windows.Any(IsList)) GameWindows.CloseChosen();
        if (hiddenApopFor.Remove(window, out var apop) && apop.IsAlive()) apop.ReleaseWindow(window);
    }
}
