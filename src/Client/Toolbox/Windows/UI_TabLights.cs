using Everglow.Ui;

namespace Everglow.Toolbox;

/// <summary>Lights the lamp of the tab that the controller has selected.</summary>
[ForArchives]
public sealed class UI_TabLights : Component
{
    public SceneObject?[] tablights = [];
    public UIGamepadNav? gamepadNav;

    protected override void OnEnabled() => gamepadNav?.SelectionChanged.Add(Light);
    protected override void OnDisabled() => gamepadNav?.SelectionChanged.Remove(Light);

    void Light(int n)
    {
        for (int i = 0; i < tablights.Length; i++)
            if (tablights[i] is { } light && light.IsAlive()) light.IsActive = i == n;
    }
}
