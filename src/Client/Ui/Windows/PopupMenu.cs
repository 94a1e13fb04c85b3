using System.Numerics;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Ui;

/// <summary>A menu of actions beside what was clicked; there is one at a time.</summary>
public sealed class PopupMenu : Component
{
    const float Margin = 12;

    [Required] public UiRect menu = null!;

    static PopupMenu? current;
    UiRect? origin;
    Vector2 pointer;
    bool isPlaced;

    public static PopupMenu? Current => current.OrNull();

    /// <summary>Opens a menu at the pointer, or at the control that a controller has pressed.</summary>
    /// <remarks>A line does its action after the menu has closed.</remarks>
    public static void Open(params IReadOnlyList<(string Label, Action Act)> lines)
    {
        Close();
        if (lines.Count == 0 || Landmarks.WindowArea is not { } area
            || Templates.Make("UI/Parts/PopupMenu", area.Transform) is not { } made)
            return;
        current = made.Get<PopupMenu>()!;
        (current.origin, current.pointer) = (UIGamepadNav.Pressed?.Transform as UiRect, InputManager.MousePosition);
        current.Fill(lines);
        // The controller's pointer may have opened it over the world.
        if (LastUsedInputDevice.IsGamepad) GameInput.Instance?.EnableUIMapForGamepad();
    }

    public static void Close()
    {
        Current?.Object.Destroy();
        current = null;
    }

    [Bindable] public void Dismiss() => Close();

    void Fill(IReadOnlyList<(string Label, Action Act)> lines)
    {
        var buttons = new Button?[lines.Count];
        for (int i = 0; i < lines.Count; i++)
        {
            if (Templates.Make("FriendContextMenuOption", menu)?.Get<Button>() is not { } button) continue;
            var act = lines[i].Act;
            button.Text = lines[i].Label;
            button.Clicked.Add(() =>
            {
                Close();
                act();
            });
            buttons[i] = button;
        }
        Object.Get<UIGamepadNav>()?.SetButtons(buttons, true);
    }

    protected override void OnEnabled() => this.OnCancel(Close);

    protected override void OnUpdate()
    {
        if (!isPlaced) Place();
    }

    /// <summary>To the lower right of its origin, and always whole on the screen.</summary>
    void Place()
    {
        isPlaced = true;
        var area = (UiRect)Transform;
        if (!area.ScreenToLocal(pointer, out var at)) return;
        if (origin.IsAlive()) at = area.ToLocal(origin.ToWorld(origin.Area.Center));
        menu.PlaceAt(at, Margin);
    }

    protected override void OnDestroyed()
    {
        if (current == this) current = null;
    }
}
