namespace Everglow.Options;

/// <summary>Says where a controller goes on after a tab was pressed.</summary>
public sealed class OptionsTabDefaultFocus : Component
{
    public SceneObject? defaultControl;
}
