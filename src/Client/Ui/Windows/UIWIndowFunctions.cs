namespace Everglow.Ui.Windows;

/// <summary>What all windows can do: here, darken what is behind.</summary>
public sealed class UIWIndowFunctions : Component
{
    public bool darkenScreen = true;
    /// <summary>Covers the screen behind the window.</summary>
    public SceneObject? dim;

    protected override void OnEnabled() => Darken(darkenScreen);

    public void Darken(bool on)
    {
        darkenScreen = on;
        if (dim.IsAlive()) dim.IsActive = on;
    }
}
