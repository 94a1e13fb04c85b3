using System.Reflection;

namespace Everglow.Ui;

/// <summary>Where a window stands, which says whose place it takes.</summary>
public enum WindowPlace
{
    /// <summary>Alone: all others close.</summary>
    Middle,
    /// <summary>A list, which leaves room for what is chosen in it. All others close but those over them.</summary>
    Left,
    /// <summary>What was chosen in a list. It takes the place of what was chosen before, and closes before its list or with it.</summary>
    Right,
    /// <summary>Over the others, which stay.</summary>
    Over,
}

/// <summary>Names the template of a window, for the class on its root.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class WindowAttribute(string template) : Attribute
{
    public string Template => template;
}

/// <summary>Marks what belongs to a dialog, and stays while windows take each other's place.</summary>
public interface IDialogPart;

/// <summary>Opens, finds and closes windows, one of each kind: by their class, or by their template while they have none.</summary>
public static class GameWindows
{
    static readonly Dictionary<string, SceneObject> open = [];
    static GameWindows() => Visit.AtEnd(open.Clear);

    /// <summary>Raised when all windows made room, so that what they covered can come back.</summary>
    public static Signal Cleared { get; } = new();

    /// <summary>Opens a window after others have made room for it; one that is there shows again.</summary>
    public static T? Open<T>() where T : Component => Library.Load<Template>(PathOf<T>.Is) is { } kind ? Show(kind, true).Get<T>() : null;

    public static T? Find<T>() where T : Component => open.GetValueOrDefault(PathOf<T>.Name).OrNull()?.Get<T>();
    public static SceneObject? Find(Template kind) => open.GetValueOrDefault(kind.Name).OrNull();

    public static void Close<T>() where T : Component => Close(Find<T>()?.Object);

    /// <summary>Closes a window in its own way. Another one can open at once, however long this one takes to go.</summary>
    public static void Close(SceneObject? window)
    {
        if (!window.IsAlive()) return;
        Forget(window);
        if (window.Get<UIWindow>() is { } frame) frame.closeClick();
        else window.Destroy();
    }

    static void Forget(SceneObject window)
    {
        foreach (var (kind, it) in open)
            if (it == window) open.Remove(kind);
    }

    /// <summary>Opens a window, or shows it again.</summary>
    /// <param name="kind">Its template.</param>
    /// <param name="takesPlace">Whether others make room, as its <see cref="UIWindow.place"/> says.</param>
    public static SceneObject Show(Template kind, bool takesPlace = false)
    {
        if (Find(kind) is not { } window) return Make(kind, takesPlace);
        window.IsActive = true;
        return window;
    }

    /// <summary>Opens a new window over the one that it takes the place of, which is seen below it for a moment.</summary>
    public static SceneObject Replace(SceneObject? old, Template kind)
    {
        const float SwitchTime = 0.1f;
        old?.Destroy(SwitchTime);
        return Make(kind, false);
    }

    static SceneObject Make(Template kind, bool takesPlace)
    {
        var made = kind.Instantiate(Landmarks.WindowArea?.Transform, active: false);
        if (takesPlace) MakeRoom(made.Get<UIWindow>()?.place ?? WindowPlace.Over, true, made);
        made.IsActive = true;
        return open[kind.Name] = made;
    }

    /// <summary>Closes everything that lies over the game.</summary>
    /// <param name="keepDialog">Leaves an open dialog with its panels.</param>
    public static void CloseAll(bool keepDialog = false) => MakeRoom(WindowPlace.Middle, keepDialog);

    /// <summary>Closes what was chosen in a list.</summary>
    /// <returns>Whether there was something.</returns>
    public static bool CloseChosen()
    {
        bool isAny = false;
        foreach (var child in Landmarks.WindowArea?.Transform.Children ?? [])
        {
            if (child.Object.Get<UIWindow>() is not { place: WindowPlace.Right }) continue;
            Close(child.Object);
            isAny = true;
        }
        return isAny;
    }

    static void MakeRoom(WindowPlace place, bool keepDialog, SceneObject? newcomer = null)
    {
        if (Landmarks.WindowArea is not { } area) return;
        foreach (var child in area.Transform.Children)
        {
            var it = child.Object;
            if (it == newcomer || it.Tag == "WindowSpawnMarker" || Stays(it.Get<UIWindow>()?.place, place)) continue;
            if (keepDialog && (it.Get<IDialogPart>() != null || it.Name.StartsWith("WindowBand", StringComparison.Ordinal))) continue;
            Forget(it);
            it.Destroy();
        }
        if (place is WindowPlace.Middle or WindowPlace.Left) Cleared.Raise();
    }

    static bool Stays(WindowPlace? place, WindowPlace newcomer) => newcomer switch
    {
        WindowPlace.Middle => false,
        WindowPlace.Left => place == WindowPlace.Over,
        WindowPlace.Right => place is not (WindowPlace.Middle or WindowPlace.Right),
        _ => true,
    };

    static class PathOf<T>
    {
        public static readonly string Is = typeof(T).GetCustomAttribute<WindowAttribute>()?.Template
            ?? throw new InvalidOperationException($"{typeof(T).Name} names no template with [Window]");
        public static readonly string Name = Path.GetFileName(Is);
    }
}
