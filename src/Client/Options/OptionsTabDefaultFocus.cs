namespace Everglow.Options;

/// <summary>The control that a controller selects after a tab was pressed.</summary>
public sealed class OptionsTabDefaultFocus : Component
{
    public SceneObject? defaultControl;
}
