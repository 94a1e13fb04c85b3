using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>A panel with entries of a menu.</summary>
public sealed class ContextContainer : Component
{
    [Required] public UiRect content = null!;
}
