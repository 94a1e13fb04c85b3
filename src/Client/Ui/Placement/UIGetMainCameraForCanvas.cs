using Everglow.Engine.Ui;

namespace Everglow.Ui.Placement;

/// <summary>Puts a canvas before the camera of the interface.</summary>
public sealed class UIGetMainCameraForCanvas : Component
{
    public Canvas? cancan;

    protected override void OnCreated()
    {
        if (!cancan.IsAlive()) return;
        (cancan.Camera, cancan.Distance, cancan.SortingLayer) = (HUDManager.instance?.UICamera, 1, "UI");
    }
}
