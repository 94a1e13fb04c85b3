using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Toolbox;

/// <summary>Fits a canvas to the shape of the screen.</summary>
[LooksOnly, ForArchives]
public sealed class UIRatioManager : Component
{
    /// <summary>A canvas that gets its camera here.</summary>
    public Canvas? ChangeScreenSpaceToMainCam;
    /// <summary>Whether that is the UI's camera, else the main one.</summary>
    public bool useUICamera = true;
    // What the scaler matches at each aspect ratio: 0 the width, 1 the height.
    public float fourThree = 1, sixteenNine = 0.5f, twentyOneNine = 1;

    float lastAspect;

    protected override void OnStart()
    {
        if (ChangeScreenSpaceToMainCam.IsAlive())
            ChangeScreenSpaceToMainCam.Camera = useUICamera ? HUDManager.instance?.UICamera : Camera.Main;
        Apply();
    }

    protected override void OnUpdate()
    {
        if (Camera.Main is { } camera && camera.Aspect != lastAspect) Apply();
    }

    void Apply()
    {
        if (Camera.Main is not { } camera || Object.Get<CanvasScaler>() is not { } scaler) return;
        lastAspect = camera.Aspect;
        scaler.Match = lastAspect >= 2.38f ? twentyOneNine : lastAspect >= 1.7f ? sixteenNine : fourThree;
    }
}
