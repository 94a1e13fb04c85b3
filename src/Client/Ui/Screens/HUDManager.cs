using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>Builds the HUD and shows the joystick while nothing hides it.</summary>
public sealed class HUDManager : Component
{
    public static HUDManager? instance { get; private set; }
    /// <summary>Whether the next sign-in goes straight to the server list.</summary>
    public static bool autoLog { get; set; }

    public SceneObject? JoystickCanvas;
    public SceneObject? JoystickBlocker;
    public bool forceMobileHUD;

    bool showVD;

    public Camera? UICamera { get; private set; }
    public SceneObject? HUDGO { get; private set; }
    /// <summary>The canvas of the HUD; not to be confused with the object "HUDCanvas" or the component of that name.</summary>
    public Canvas? HUDCanvas { get; private set; }
    /// <summary>Whether it is the HUD for phones.</summary>
    public bool isMobile { get; private set; }

    protected override void OnCreated() => isMobile = Platform.IsMobile || forceMobileHUD;

    protected override void OnEnabled() => Hear(GameHold.Changed, _ => ApplyJoystickVisibility());

    protected override void OnStart()
    {
        UICamera = Landmarks.UiCamera?.Get<Camera>();
        instance = this;
    }

    protected override void OnDestroyed()
    {
        if (instance == this) instance = null;
    }

    protected override void OnUpdate()
    {
        if (UICamera.IsAlive() && Camera.Main is { } main) UICamera.Size = main.Size;
    }

    public void Init()
    {
        showVD = true;
        ApplyJoystickVisibility();
        if (Landmarks.GameAssets is not { } assets) return;
        HUDGO = Templates.Make("UI/_HUDPrefabs/HUDCanvasMobile", assets.Transform);
        if (HUDGO == null) return;
        HUDGO.Name = "HUDCanvas";
        HUDCanvas = HUDGO.Get<Canvas>();
        if (HUDCanvas != null) HUDCanvas.Camera = UICamera;
        HUDGO.Transform.Index = 4;
    }

    public void ApplyJoystickVisibility()
    {
        if (!JoystickCanvas.IsAlive()) return;
        bool shows = showVD && Platform.IsMobile && !GameHold.Has(Held.Joystick | Held.Keys);
        if (JoystickCanvas.IsActive != shows) JoystickCanvas.IsActive = shows;
    }
}
