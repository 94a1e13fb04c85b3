namespace Everglow.Ui;

/// <summary>Shows one dialog over everything while the state lasts.</summary>
public sealed class OverlayState : Component
{
    public bool LoginOverlay;
    public UIManager.Labels prefabName = UIManager.Labels.UICONFIRM;
    [CodeOnly] public SceneObject? go;

    protected override void OnEnabled() =>
        go = Templates.Make(UIManager.UIPATH + prefabName + (LoginOverlay ? nameof(LoginOverlay) : ""), Transform);

    protected override void OnDisabled()
    {
        if (go.IsAlive())
        {
            // It exists until the end of the frame, and must not be enabled again if the state is entered before.
            go.IsActive = false;
            go.Destroy();
        }
        go = null;
    }
}
