using System.Reflection;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Ui;

/// <summary>The position of a window, which also decides which other windows close for it.</summary>
public enum WindowPlace
{
    /// <summary>Alone: all others close.</summary>
    Middle,
    /// <summary>A list, with space beside it for the selected entry. All others close except those over it.</summary>
    Left,
    /// <summary>The entry selected in a list. It replaces the previous one, and closes before its list or with it.</summary>
    Right,
    /// <summary>Over the others, which stay open.</summary>
    Over,
}

/// <summary>The template of a window whose root has this class.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class WindowAttribute(string template) : Attribute
{
    public string Template => template;
    /// <summary>The access level that it needs. Whatever opens it, others do not see it.</summary>
    public int Access { get; init; }
    /// <summary>Whether it fills the screen, and no key reaches the game below it.</summary>
    public bool TakesKeys { get; init; }
}

/// <summary>Marks a part of a dialog, which stays open while windows replace each other.</summary>
public interface IDialogPart;

/// <summary>Opens, finds and closes windows, one of each kind: by their class, or by their template if they have none.</summary>
public static class GameWindows
{
    static readonly Dictionary<string, SceneObject> open = [];
    static Dictionary<string, WindowAttribute>? kinds;

    static GameWindows() => Visit.AtEnd(open.Clear);

    /// <summary>Raised when all windows have closed.</summary>
    public static Signal Cleared { get; } = new();

    /// <summary>Whether the player has an access level.</summary>
    public static Func<int, bool> PlayerHasAccess { get; set; } = static level => level <= Access.Everyone;

    /// <summary>All windows that have a class, by the names of their templates.</summary>
    static Dictionary<string, WindowAttribute> Kinds => kinds ??= typeof(GameWindows).Assembly.GetTypes()
        .Select(static type => type.GetCustomAttribute<WindowAttribute>()).OfType<WindowAttribute>()
        .ToDictionary(static kind => Path.GetFileName(kind.Template));

    /// <summary>Whether a window has a class; the others are drawn, but cannot do anything yet.</summary>
    public static bool Works(string template) => Kinds.ContainsKey(Path.GetFileName(template));

    /// <summary>Opens a window; one that is already open is shown again.</summary>
    /// <param name="takesPlace">Whether those that it replaces close first.</param>
    /// <returns>The window, or null if the player lacks the access for it.</returns>
    public static T? Open<T>(bool takesPlace = true) where T : Component =>
        Library.Load<Template>(PathOf<T>.Is) is { } kind ? Show(kind, takesPlace)?.Get<T>() : null;

    public static T? Find<T>() where T : Component => open.GetValueOrDefault(PathOf<T>.Name).OrNull()?.Get<T>();
    public static SceneObject? Find(Template kind) => open.GetValueOrDefault(kind.Name).OrNull();

    public static void Close<T>() where T : Component => Close(Find<T>()?.Object);

    /// <summary>Closes a window with its own animation. Another one can open at once, however long this takes.</summary>
    public static void Close(SceneObject? window)
    {
        if (!window.IsAlive()) return;
        var frame = window.Get<UIWindow>();
        if (frame is not { KeepsWork: true }) Forget(window);
        if (frame != null) frame.closeClick();
        else window.Destroy();
    }

    static void Forget(SceneObject window)
    {
        foreach (var (kind, it) in open)
            if (it == window) open.Remove(kind);
    }

    /// <summary>Opens a window, or shows it again.</summary>
    /// <param name="kind">Its template.</param>
    /// <param name="takesPlace">Whether others close for it, as its <see cref="UIWindow.place"/> says.</param>
    /// <returns>The window, or null if the player lacks the access for it.</returns>
    public static SceneObject? Show(Template kind, bool takesPlace = false)
    {
        if (Kinds.GetValueOrDefault(kind.Name) is { } its && !PlayerHasAccess(its.Access)) return null;
        var window = Find(kind) ?? (open[kind.Name] = kind.Instantiate(Landmarks.WindowArea?.Transform, active: false));
        if (window.IsActive) return window;
        if (takesPlace) MakeRoom(window.Get<UIWindow>()?.place ?? WindowPlace.Over, true, window);
        window.IsActive = true;
        return window;
    }

    /// <summary>Closes all windows.</summary>
    /// <param name="keepDialog">Whether an open dialog and its panels stay.</param>
    public static void CloseAll(bool keepDialog = false) => MakeRoom(WindowPlace.Middle, keepDialog);

    /// <summary>Closes all windows because the hero has fallen or come elsewhere; others stay, with the line that is being typed.</summary>
    /// <param name="keepDialog">Whether an open dialog and its panels stay.</param>
    public static void LeavePlace(bool keepDialog = false) => MakeRoom(WindowPlace.Middle, keepDialog, leavesPlace: true);

    /// <summary>Closes all windows but those over others, and a dialog. If nothing is left, the player has the input back.</summary>
    public static void Leave()
    {
        MakeRoom(WindowPlace.Left, false);
        if (!At(WindowPlace.Over).Any()) GameInput.Instance?.EnablePlayerMap();
    }

    /// <summary>Closes the window of the entry selected in a list.</summary>
    public static void CloseChosen() => At(WindowPlace.Right).ToList().ForEach(Close);

    /// <summary>Whether a window is open that would close for any other.</summary>
    public static bool IsAnyAlone => At(WindowPlace.Middle).Any();

    /// <summary>Whether a menu is open, or a window in which something can be pressed.</summary>
    public static bool HasButtons => PopupMenu.Current != null
        || Shown.Any(static it => it.IsActive && it.Get<UIWindow>() != null && it.GetBelow<Button>() is { IsUsable: true });

    /// <summary>All windows except those that are hidden to keep their work.</summary>
    static IEnumerable<SceneObject> Shown => (Landmarks.WindowArea?.Transform.Children ?? []).Select(static child => child.Object)
        .Where(static it => it.IsAlive() && (it.IsActive || it.Get<UIWindow>() is not { KeepsWork: true }));

    static IEnumerable<SceneObject> At(WindowPlace place) => Shown.Where(it => it.Get<UIWindow>()?.place == place);

    static void MakeRoom(WindowPlace place, bool keepDialog, SceneObject? newcomer = null, bool leavesPlace = false)
    {
        if (Landmarks.WindowArea is not { } area) return;
        foreach (var child in area.Transform.Children)
        {
            var it = child.Object;
            if (it == newcomer || it.Tag == "WindowSpawnMarker" || Stays(it.Get<UIWindow>(), place)) continue;
            if (keepDialog && (it.Get<IDialogPart>() != null || it.Name.StartsWith("WindowBand", StringComparison.Ordinal))) continue;
            if (leavesPlace && it.Get<UIWindow>() is { OutlastsPlace: true }) continue;
            if (it.Get<UIWindow>() is { KeepsWork: true })
            {
                it.IsActive = false;
                continue;
            }
            Forget(it);
            it.Destroy();
        }
        if (place is WindowPlace.Middle or WindowPlace.Left) Cleared.Raise();
    }

    static bool Stays(UIWindow? window, WindowPlace newcomer) => window is { StaysOpen: true } || newcomer switch
    {
        WindowPlace.Middle => false,
        WindowPlace.Left => window?.place == WindowPlace.Over,
        WindowPlace.Right => window?.place is not (WindowPlace.Middle or WindowPlace.Right),
        _ => true,
    };

    static class PathOf<T>
    {
        public static readonly string Is = typeof(T).GetCustomAttribute<WindowAttribute>()?.Template
            ?? throw new InvalidOperationException($"{typeof(T).Name} names no template with [Window]");
        public static readonly string Name = Path.GetFileName(Is);
    }
}
