using Everglow.Ui;

namespace Everglow.SignIn;

/// <summary>The screen state "ServerSelect".</summary>
public sealed class ServerSelectState : ScreenState
{
    public SceneObject? serverSelectGO => Screen;
    protected override string TemplateName => "UI/UIServerSelect";
}
