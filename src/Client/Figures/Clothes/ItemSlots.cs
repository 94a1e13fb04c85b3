using Everglow.Engine.Graphics;

namespace Everglow.Figures;

/// <summary>One part of something to wear.</summary>
public sealed class SpriteSlot
{
    public Slot slot;
    public Sprite? sprite;
    /// <summary>Whose colours its areas take; it lies on its picture as the sprite does on its own.</summary>
    public Sprite? Mask;

    public Texture? CCMask => Mask?.Texture;

    public static SpriteSlot Create(Slot slot, Sprite sprite) => new() { slot = slot, sprite = sprite };
}

/// <summary>The parts of something to wear.</summary>
public class ItemSlots : Component
{
    public List<SpriteSlot> slots = [];
}
