using System.Numerics;

namespace Everglow.World;

/// <summary>Somebody to talk to or something to use, found by standing near it.</summary>
public interface IProximityInteractable
{
    bool IsAvailable { get; }
    Vector3 InteractPoint { get; }
    /// <summary>How far it reaches in the world; 0 leaves that to who looks for it.</summary>
    float InteractRadius { get; }
    void SetSelected(bool on);
    void Interact();
}
