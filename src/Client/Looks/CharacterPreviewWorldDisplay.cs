/*
 * Slips a preview camera into the stack of the camera that also draws the UI, directly before the
 * UI camera, and takes it out again when disabled. The base camera is found through the UI camera
 * and remembered, so that detaching reaches the same stack. previewCamera must be set before the
 * component is enabled, for which MirrorFigure keeps the object inactive until then.
 */
using Everglow.Engine.Graphics;
using Everglow.Ui;

namespace Everglow.Looks;

/// <summary>Draws a figure of the world over the map but under the UI, as long as it is enabled.</summary>
public sealed class CharacterPreviewWorldDisplay : Component
{
    public Camera? previewCamera;

    Camera? baseCamera;

    protected override void OnEnabled() => AttachAsOverlay();
    protected override void OnDisabled() => DetachOverlay();

    public void AttachAsOverlay()
    {
        if (!previewCamera.IsAlive())
        {
            Log.Warning("CharacterPreviewWorldDisplay: previewCamera is not assigned.");
            return;
        }
        var interfaceCamera = HUDManager.instance?.UICamera;
        baseCamera = FindStackBaseFor(interfaceCamera);
        if (baseCamera == null)
        {
            Log.Warning("CharacterPreviewWorldDisplay: could not find the world base camera — cannot show preview.");
            return;
        }
        (previewCamera.Target, previewCamera.ViewFrom) = (null, baseCamera);
        // Removing it first keeps a repeated attach from listing it twice. The index is read
        // afterwards, and it exists because the base was found by this very UI camera.
        baseCamera.Stack.Remove(previewCamera);
        baseCamera.Stack.Insert(baseCamera.Stack.IndexOf(interfaceCamera!), previewCamera);
        previewCamera.Enabled = true;
    }

    /// <summary>The camera that draws an overlay camera over its own image.</summary>
    public static Camera? FindStackBaseFor(Camera? overlay)
    {
        if (!overlay.IsAlive()) return null;
        var all = new List<Camera>();
        Scenes.All(all);
        return all.Find(camera => camera.Stack.Contains(overlay));
    }

    public void DetachOverlay()
    {
        if (!previewCamera.IsAlive()) return;
        previewCamera.Enabled = false;
        baseCamera?.Stack.Remove(previewCamera);
        baseCamera = null;
    }
}
