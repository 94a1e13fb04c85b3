using Everglow.Engine.Graphics;

namespace Everglow.Figures;

/// <summary>Says which part belongs on a bone, or which part an object of an item is.</summary>
[ForArchives]
public sealed class CustomizableSlot : Component
{
    public Slot slot;

    public SpriteRenderer? spriteRenderer => Object.Get<SpriteRenderer>();
}
