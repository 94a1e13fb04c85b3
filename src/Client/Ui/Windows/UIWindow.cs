using System.Reflection;
using Everglow.Input;

namespace Everglow.Ui;

/// <summary>Implemented by what darkens the game behind a window.</summary>
public interface IDarkens
{
    bool Darkens { set; }
}

/// <summary>The base of all windows. It reports to the window list when it opens and closes.</summary>
public class UIWindow : Component, VynWindow
{
    /// <summary>Raised once a window has started.</summary>
    public static Signal<VynWindow> WinAdded { get; } = new();
    /// <summary>Raised when a window is hidden, and again when it is destroyed.</summary>
    public static Signal<VynWindow> WinRemoved { get; } = new();

    static readonly HashSet<UIWindow> open = [];

    /// <summary>Which other windows stay open with it.</summary>
    public WindowPlace place;

    /// <summary>Whether any window is shown.</summary>
    public static bool AnyOpen
    {
        get
        {
            open.RemoveWhere(static window => !window.IsAlive());
            return open.Count > 0;
        }
    }

    /// <summary>Whether it keeps the position of its template, and covers a dialog popup instead of replacing it.</summary>
    public virtual bool CentreOnScreen => false;

    /// <summary>Whether it stays open when the hero falls or comes elsewhere, because it is about neither.</summary>
    public virtual bool OutlastsPlace => false;

    /// <summary>Whether it holds work that must not get lost, so that it is hidden where other windows are destroyed.</summary>
    public virtual bool KeepsWork => false;

    /// <summary>Whether it stays open when others open, and when the player falls or goes to another cell.</summary>
    public virtual bool StaysOpen => false;

    /// <summary>Called when the window starts.</summary>
    protected virtual void init() { }
    /// <summary>Called when the window is destroyed.</summary>
    protected virtual void Destroy() { }

    public virtual string getName() => Object.Name;
    public virtual void setParent(Transform parent) => Transform.SetParent(parent, false);
    public virtual void setIndex(int index) => Transform.Index = index;
    public virtual void Show() => Object.IsActive = true;
    public virtual void Hide() => Object.IsActive = false;
    [Bindable] public virtual void closeClick() => Object.Destroy();

    protected override void OnStart()
    {
        init();
        WinAdded.Raise(this);
    }

    protected override void OnEnabled()
    {
        open.Add(this);
        // Whatever has opened it, such as the pointer, a controller now leads through its buttons.
        if (LastUsedInputDevice.IsGamepad) GameInput.Instance?.EnableUIMapForGamepad();
        this.OnCancel(CloseTopWindow);
        if (GetType().GetCustomAttribute<WindowAttribute>() is { TakesKeys: true }) this.Hold(Held.Screen | Held.Windows);
    }

    /// <summary>Closes a window beside or over others alone, and any other with its talk and with what was chosen in it.</summary>
    void CloseTopWindow()
    {
        if (PagedWindow.StepBack(Object)) return;
        if (place is WindowPlace.Right or WindowPlace.Over) GameWindows.Close(Object);
        else GameWindows.Leave();
    }

    protected override void OnDisabled()
    {
        open.Remove(this);
        WinRemoved.Raise(this);
    }

    protected override void OnDestroyed()
    {
        open.Remove(this);
        WinRemoved.Raise(this);
        Destroy();
    }
}
