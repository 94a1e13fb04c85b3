using Everglow.Engine.Input;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Toolbox;

/// <summary>Moves the selection with Tab to the control below or beside the selected one, and back with Shift and Tab.</summary>
[ForArchives]
public sealed class TabNavigationManager : Component
{
    protected override void OnUpdate()
    {
        if (UiEvents.Selected?.Get<Control>() is not { } from || !InputManager.KeyPressedThisFrame(Key.Tab)) return;
        var next = InputManager.ShiftHeld ? from.Up.OrNull() ?? from.Left.OrNull() : from.Down.OrNull() ?? from.Right.OrNull();
        if (next is TextInput field) field.Activate();
        else if (next != null) UiEvents.Selected = next.Object;
    }
}
