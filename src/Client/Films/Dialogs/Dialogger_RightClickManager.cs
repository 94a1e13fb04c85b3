using Everglow.Engine.Ui;

namespace Everglow.Films;

/// <summary>A list of names beside the properties, of which one can be picked. There is one at a time.</summary>
public sealed class Dialogger_RightClickManager : Component
{
    static Dialogger_RightClickManager? current;

    public static bool IsShown => current.IsAlive();

    [Required] public Transform contentParent = null!;

    /// <param name="place">Its upper left corner.</param>
    /// <param name="pick">Called with the name that was picked.</param>
    public static void SpawnRightClickMenu(Transform place, IEnumerable<string> names, Action<string> pick)
    {
        ClearRightClicks();
        if (Templates.Make("RightClickMenu", place)?.Get<Dialogger_RightClickManager>() is not { } menu) return;
        current = menu;
        foreach (string name in names)
        {
            if (Templates.Make("RightClickMenuOption", menu.contentParent)?.Get<Button>() is not { } button) continue;
            button.Text = name;
            button.Clicked.Add(() =>
            {
                ClearRightClicks();
                pick(name);
            });
        }
    }

    public static void ClearRightClicks()
    {
        current.OrNull()?.Object.Destroy();
        current = null;
    }

    [Bindable] public void CloseThis() => ClearRightClicks();
}
