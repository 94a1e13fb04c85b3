using System.Numerics;

namespace Everglow.World;

/// <summary>An NPC or an object that can be used by standing near it.</summary>
public interface IProximityInteractable
{
    bool IsAvailable { get; }
    Vector3 InteractPoint { get; }
    /// <summary>Its range in the world; 0 uses the default.</summary>
    float InteractRadius { get; }
    void SetSelected(bool on);
    void Interact();
}
