using Everglow.Ui;

namespace Everglow.SignIn;

/// <summary>The state "CharSelect".</summary>
public sealed class CharacterSelectStateLoaderState : ScreenState
{
    public SceneObject? charSelectGO => Screen;
    protected override string TemplateName => "UI/CharacterSelect";

    protected override void OnEnabled()
    {
        // Without a screen for the characters the way leads straight on.
        if (Engine.Resources.Library.Has<Engine.Resources.Template>(TemplateName)) base.OnEnabled();
        else Host.Current.Post(() => StateManager.ChangeState("ServerSelect"));
    }
}
