using Everglow.Engine.Graphics;

namespace Everglow.Figures;

/// <summary>One part of a piece of equipment.</summary>
[ForArchives]
public sealed class SpriteSlot
{
    public Slot slot;
    public Sprite? sprite;
    /// <summary>Says which colour each area gets; it covers the texture as the sprite does.</summary>
    public Sprite? Mask;

    public Texture? CCMask => Mask?.Texture;

    public static SpriteSlot Create(Slot slot, Sprite sprite) => new() { slot = slot, sprite = sprite };
}

/// <summary>The parts of a piece of equipment.</summary>
[ForArchives]
public class ItemSlots : Component
{
    public List<SpriteSlot> slots = [];
}
