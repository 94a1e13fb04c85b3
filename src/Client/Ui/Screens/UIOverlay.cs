using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>Keeps the keys in an open dialog, hides the joystick behind it, and tells the overlay states when it closes itself.</summary>
public sealed class UIOverlay : Component
{
    /// <summary>Whether the player can go on typing behind it.</summary>
    public bool leavesKeys;

    protected override void OnEnabled()
    {
        if (!leavesKeys) TextInput.KeepKeysIn(Object);
        this.Hold(Held.Joystick);
    }

    protected override void OnDisabled()
    {
        if (Transform.Parent is not { } parent)
        {
            Log.Error("UIOverlay Error: Parent OverlayState is null");
            return;
        }
        if (parent.Object.Get<OverlayState>() != null) parent.Object.GetAbove<StateMachine>(true)?.Exit();
    }
}
