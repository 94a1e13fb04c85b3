using Everglow.Ui;

namespace Everglow.SignIn;

/// <summary>The screen state "CharSelect".</summary>
public sealed class CharacterSelectStateLoaderState : ScreenState
{
    public SceneObject? charSelectGO => Screen;
    protected override string TemplateName => "UI/CharacterSelect";

    protected override void OnEnabled()
    {
        // If there is no character screen, this state is skipped.
        if (Engine.Resources.Library.Has<Engine.Resources.Template>(TemplateName)) base.OnEnabled();
        else Host.Current.Post(() => StateManager.ChangeState("ServerSelect"));
    }
}
