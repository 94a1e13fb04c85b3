using Everglow.Engine.Text;

namespace Everglow.World;

/// <summary>The window of the world map: what is chosen on it, in words.</summary>
public sealed class UISimpleMap : Component
{
    [Required] public TextLabel mapDesc = null!;
    [Required] public TextLabel mapHeader = null!;
    public SceneObject? goThereButton;

    public void showGoThere(bool show)
    {
        if (goThereButton.IsAlive()) goThereButton.IsActive = show;
    }
}
