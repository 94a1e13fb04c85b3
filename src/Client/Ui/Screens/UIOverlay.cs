namespace Everglow.Ui;

/// <summary>Tells the overlay states when a dialog has closed itself.</summary>
public sealed class UIOverlay : Component
{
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
