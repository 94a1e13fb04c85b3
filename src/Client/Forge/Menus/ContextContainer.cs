namespace Everglow.Forge;

/// <summary>A panel with entries of a menu.</summary>
public sealed class ContextContainer : Component
{
    [Required] public Transform content = null!;
}
