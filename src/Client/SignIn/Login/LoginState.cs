using Everglow.Assets;
using Everglow.Ui;

namespace Everglow.SignIn;

/// <summary>The screen state "Login".</summary>
public sealed class LoginState : ScreenState
{
    public SceneObject? loginGO => Screen;
    protected override string TemplateName => "UI/UILogin";

    protected override void OnEnabled()
    {
        AssetBundleDataLoader.ClearCache();
        AsyncManager.Reset();
        base.OnEnabled();
    }

    protected override void OnDisabled()
    {
        Screen?.DestroyNow();
        base.OnDisabled();
    }
}
