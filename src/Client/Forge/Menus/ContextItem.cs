using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Forge;

public sealed class ContextItem : Component
{
    [Required] public TextLabel nameText = null!;
    [Required] public Button button = null!;
    /// <summary>Shows that it opens a further menu.</summary>
    [Required] public SceneObject subContextIcon = null!;
    /// <summary>Where that menu stands.</summary>
    [Required] public Transform subContextTransform = null!;
}
