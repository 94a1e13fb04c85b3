/*
 * Gives the canvas the HUD's UI camera, a distance of 1 and the layer "UI" at creation; without a
 * HUDManager the camera is set to null.
 */
using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Toolbox;

/// <summary>Draws a canvas with the UI's camera.</summary>
[LooksOnly, ForArchives]
public sealed class UIGetMainCameraForCanvas : Component
{
    public Canvas? cancan;

    protected override void OnCreated()
    {
        if (!cancan.IsAlive()) return;
        (cancan.Camera, cancan.Distance, cancan.SortingLayer) = (HUDManager.instance?.UICamera, 1, "UI");
    }
}
