using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Toolbox;

/// <summary>Puts a canvas before the camera of the interface.</summary>
[LooksOnly]
public sealed class UIGetMainCameraForCanvas : Component
{
    public Canvas? cancan;

    protected override void OnCreated()
    {
        if (!cancan.IsAlive()) return;
        (cancan.Camera, cancan.Distance, cancan.SortingLayer) = (HUDManager.instance?.UICamera, 1, "UI");
    }
}
