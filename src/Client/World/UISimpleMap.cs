using Everglow.Engine.Text;

namespace Everglow.World;

/// <summary>The window of the world map, with the description of the selected place.</summary>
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
