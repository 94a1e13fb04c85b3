using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>Something that the player can use.</summary>
public abstract class Control : Component
{
    public bool Interactable { get; set; } = true;
    public Graphic? Target { get; set; }
}
