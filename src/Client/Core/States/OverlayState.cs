using Everglow.Ui.Windows;

namespace Everglow.Core.States;

/// <summary>Shows one dialog over everything while the state lasts.</summary>
public sealed class OverlayState : Component
{
    public bool LoginOverlay;
    public UIManager.Labels prefabName = UIManager.Labels.UICONFIRM;
    [CodeOnly] public SceneObject? go;

    protected override void OnEnabled() =>
        go = Library.Load<Template>(UIManager.UIPATH + prefabName + (LoginOverlay ? nameof(LoginOverlay) : ""))?.Instantiate(Transform);

    protected override void OnDisabled()
    {
        go?.Destroy();
        go = null;
    }
}
