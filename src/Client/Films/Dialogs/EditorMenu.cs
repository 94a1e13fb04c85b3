using Everglow.Engine.Ui;

namespace Everglow.Films;

/// <summary>A list of names beside the properties, of which one can be picked. There is one at a time.</summary>
public sealed class EditorMenu : Component
{
    static EditorMenu? current;

    [Required] public Transform entries = null!;

    /// <param name="place">Its upper left corner.</param>
    /// <param name="pick">Called with the name that was picked.</param>
    public static void Open(Transform place, IEnumerable<string> names, Action<string> pick)
    {
        Close();
        if (Templates.Make("RightClickMenu", place)?.Get<EditorMenu>() is not { } menu) return;
        current = menu;
        foreach (string name in names)
        {
            if (Templates.Make("RightClickMenuOption", menu.entries)?.Get<Button>() is not { } button) continue;
            button.Text = name;
            button.Clicked.Add(() =>
            {
                Close();
                pick(name);
            });
        }
    }

    public static void Close()
    {
        current.OrNull()?.Object.Destroy();
        current = null;
    }

    [Bindable] public void CloseThis() => Close();
}
