namespace Everglow.Ui;

/// <summary>Shows an object only in developer mode.</summary>
public sealed class DevModeToggle : Component
{
    [Required] public SceneObject ToggleObject = null!;

    protected override void OnEnabled()
    {
        Hear(DevMode.Changed, Toggle);
        Toggle();
    }

    void Toggle() => ToggleObject.IsActive = DevMode.IsOn;
}
