namespace Everglow.Ui;

/// <summary>A state that shows a screen from a template while it is active.</summary>
public abstract class ScreenState : Component
{
    protected SceneObject? Screen { get; private set; }

    protected abstract string TemplateName { get; }

    protected override void OnEnabled() => Screen = Templates.Make(TemplateName, Transform);

    protected override void OnDisabled()
    {
        Screen?.Destroy();
        Screen = null;
    }
}
